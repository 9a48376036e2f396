#pragma once

// Adds the components of the platform services. Safe to call again.
void addServiceComponents();
