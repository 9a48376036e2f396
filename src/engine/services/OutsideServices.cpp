/*
 * Creates the shared services on first use and updates all but the reminders.
 */
#include "engine/services/OutsideServices.h"

OutsideServices& OutsideServices::Get() {
  static OutsideServices services;
  return services;
}

void OutsideServices::Update() {
  adverts->Update();
  purchases->Update();
  social->Update();
  achievements->Update();
  push->Update();
}
