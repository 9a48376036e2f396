#include "synthesis/Room.h"

namespace {

// Smears a click into a short rustle and changes nothing else.
class Smear {
 public:
  explicit Smear(int length) : m_line(size_t(length)) {}
  double operator()(double x) {
    const double before = m_line[m_at], in = x - 0.6 * before;
    m_line[m_at] = float(in);
    m_at = (m_at + 1) % m_line.size();
    return before + 0.6 * in;
  }

 private:
  Signal m_line;
  size_t m_at = 0;
};

// Air and walls: eight delay lines that feed each other until `seconds` are over.
class Room {
 public:
  Room(double seconds, double brightness) {
    for (const int length : {1031, 1327, 1523, 1801, 2053, 2311, 2591, 2903})
      m_walls.push_back({Signal(size_t(length)), std::pow(10, -3 * length / (seconds * kRate)), Soften(brightness), 0});
  }

  // Takes what is heard in the middle of the room and gives back what the walls return.
  void Step(double& left, double& right) {
    double sum = 0;
    for (Wall& wall : m_walls) sum += wall.echo = wall.keep * wall.surface(wall.way[m_now % wall.way.size()]);
    const double in[2] = {m_late[0](m_early[0](left)), m_late[1](m_early[1](right))};
    for (size_t k = 0; k < m_walls.size(); ++k)
      m_walls[k].way[m_now % m_walls[k].way.size()] = float(m_walls[k].echo - sum / 4 + in[k % 2]);
    ++m_now;
    left = m_walls[0].echo - m_walls[2].echo + m_walls[4].echo - m_walls[6].echo;
    right = m_walls[1].echo - m_walls[3].echo + m_walls[5].echo - m_walls[7].echo;
  }

 private:
  struct Wall {
    Signal way;
    double keep;
    Soften surface;
    double echo;
  };
  std::vector<Wall> m_walls;
  Smear m_early[2]{Smear(142), Smear(163)}, m_late[2]{Smear(379), Smear(421)};
  size_t m_now = 0;
};

}  // namespace

void addRoom(Stage& stage, double seconds, double brightness, double wet) {
  Room room(seconds, brightness);
  Signal right(stage.right.size());
  const Signal left = render(stage.span, [&](int i) {
    double a = stage.left[size_t(i)], b = stage.right[size_t(i)];
    room.Step(a, b);
    right[size_t(i)] = float(b);
    return a;
  });
  for (size_t i = 0; i < left.size(); ++i) {
    stage.left[i] += float(wet) * left[i];
    stage.right[i] += float(wet) * right[i];
  }
}
