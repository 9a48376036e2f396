#pragma once
#include <algorithm>
#include <vector>

// Makes the rows of a list appear one after the other when its panel opens.
class RowReveal {
 public:
  void Restart() { m_HideRatios.clear(); }
  // Rows that are added to a list which is shown already start hidden. Removed rows are kept.
  void SetCount(size_t rows) { m_HideRatios.resize(std::max(rows, m_HideRatios.size()), 1); }

  // Each row starts when the one above it has come a fifth of the way.
  void Step(float delta) {
    constexpr float kRevealsPerSecond = 5, kNextRowStartsAt = .8f;
    float above = 0;
    for (float& ratio : m_HideRatios) {
      if (above < kNextRowStartsAt) ratio = std::max(ratio - kRevealsPerSecond * delta, 0.f);
      above = ratio;
    }
  }

  // 1 while the row is still hidden, 0 once it is in place.
  float GetHideRatio(int row) const { return size_t(row) < m_HideRatios.size() ? m_HideRatios[size_t(row)] : 0; }
  bool IsFinished() const { return m_HideRatios.empty() || m_HideRatios.back() <= 0; }

 private:
  std::vector<float> m_HideRatios;
};
