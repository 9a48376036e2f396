#pragma once

// Adds the components of the visible island to those that scenes and templates may name. Safe to call again.
void addPresentationComponents();
