#include "engine/services/OutsideServices.h"

OutsideServices& OutsideServices::Get() {
  static OutsideServices services;
  return services;
}
