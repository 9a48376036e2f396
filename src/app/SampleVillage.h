#pragma once

// Stands in for the game while the menus are shown without it. It writes made-up numbers that move into the HUD, the
// crafting panel and the generic popup, and answers their buttons: the hourglass opens the workshop, a recipe its tray,
// the villagers' plus asks a question, the purse's pluses pay, the bell fans out.
class SampleVillage {
 public:
  void Begin();  // when all menu lists are loaded
  void Step();

 private:
  void Answer(int event);
  void ToggleBell();
  void Invite();
  void ChooseRecipe(int row);
  void FadeHUD();
  void ShowHUD() const;
  void ShowWorkshop() const;
  void ShowQuestion() const;
  int GetVillagerPrice() const { return 300 * m_people; }  // coins

  float m_time = 0;  // seconds
  float m_hudOpacity = 0;
  int m_coins = 12450, m_premium = 385, m_people = 4;
  bool m_isBellOpen = false, m_isTrayOpen = false;
};
