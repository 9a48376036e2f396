#pragma once

// Registers the presentation components, so that scenes and templates can name them. Safe to call repeatedly.
void addPresentationComponents();
