#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MenuLayer;

// What a button does, written in its menu list as a text such as "SetIntProperty(MenuEvent, 601)". The derived classes
// are in MenuActions.h.
class MenuAction {
 public:
  virtual ~MenuAction() = default;

  // Returns null when the text names no known action. The caller has to initialise the new action.
  static std::unique_ptr<MenuAction> CreateMenuAction(std::string_view text, MenuLayer* layer);
  // Splits the text between the outer parentheses at its top-level commas. Parts are trimmed, and empty ones dropped.
  static std::vector<std::string> SplitParams(std::string_view parameters);

  // Resolves the parameters. It is called after each menu list is loaded, so it must be safe to repeat.
  virtual void Initialize() {}
  virtual void RunAction(int /*playerID*/, int /*padID*/) {}
  virtual int GetMenuEvent() const { return 0; }  // the menu event that it raises; 0 for none

  void SetParams(std::string_view parameters) { m_ParamList = SplitParams(parameters); }
  void AddParams(std::string parameter) { m_ParamList.push_back(std::move(parameter)); }
  void SetMenuLayer(MenuLayer* layer) { m_Layer = layer; }
  void SetName(std::string name) { m_Name = std::move(name); }  // for MenuListResource::FindMenuAction
  const std::string& GetName() const { return m_Name; }

 protected:
  const std::string& GetParam(size_t index) const;  // "" when the index is out of range
  int GetIntParam(size_t index) const;

  std::vector<std::string> m_ParamList;
  MenuLayer* m_Layer = nullptr;  // the layer that owns the button

 private:
  std::string m_Name;
};
