#pragma once

// Adds the components that a scene with an interface needs. Safe to call again.
void addMenuComponents();
