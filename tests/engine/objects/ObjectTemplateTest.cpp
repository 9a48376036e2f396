/*
 * Turns text descriptions into scene objects with components and checks the result, the reported
 * errors and the loading of whole scenes. Three small component types are registered by name, and
 * their Describe functions tie the field names in the text to members. Templates are read directly
 * from a string, or written to files that Scenes finds by their path. Loading a scene additively
 * spreads over frames, so that test has to step the scene until the load is done.
 */
#include "DataFolder.h"
#include "engine/objects/ObjectTemplate.h"

namespace {

class Lamp : public Component {
 public:
  enum Kind { eOil, eGas };
  static void Describe(ComponentFields<Lamp>& fields) {
    fields.Add("m_Size", &Lamp::m_Size).Add("m_Colour", &Lamp::m_Colour).Add("m_Kind", &Lamp::m_Kind);
    fields.Add("m_Lit", &Lamp::m_Lit).Add("m_Label", &Lamp::m_Label);
  }
  // Counts the components in its tree at this moment, which shows whether the other objects had
  // been made by then. The field is not described, so a template cannot set it.
  void OnCreate() override { m_neighbours = GetObject().GetComponentsInTree<Component>().size(); }

  Vector3 m_Size{0};
  Colour m_Colour;
  Kind m_Kind = eOil;
  bool m_Lit = false;
  std::string m_Label;
  size_t m_neighbours = 0;
};

class StreetLamp : public Lamp {
 public:
  static void Describe(ComponentFields<StreetLamp>& fields) {
    // Without Include, a template could set m_Height on a StreetLamp but none of the fields of
    // Lamp.
    fields.Include<Lamp>().Add("m_Height", &StreetLamp::m_Height);
  }
  float m_Height = 0;
};
// Has no Describe of its own and uses the inherited one, so templates set the fields of Lamp on
// it.
class Lantern : public Lamp {};

class ObjectTemplateTest : public DataFolderTest {
 protected:
  // Runs before each test, so adding a name that is already registered has to work.
  void SetUp() override {
    ComponentTypes::Add<Lamp>("Lamp");
    ComponentTypes::Add<StreetLamp>("StreetLamp");
    ComponentTypes::Add<Lantern>("Lantern");
  }
};

TEST_F(ObjectTemplateTest, CreatesTheDescribedObjectsAndComponents) {
  const auto source = ObjectTemplate::Read(R"(
object Street {
  place 1 2 3 yaw=90 scale=2
  tag Player
  layer 8
  StreetLamp m_Size=1,2,3 m_Colour=#ff0000 m_Kind=1 m_Lit=1 m_Label="two words" m_Height=4
  object Corner {
    inactive
    Lantern off m_Size=5
  }
}
)",
                                           "Street");
  SceneObject& street = source.Make(nullptr);
  EXPECT_EQ(street.GetName() + street.GetTag(), "StreetPlayer");
  // Scale, turn and move apply in this order: (0, 0, 1) becomes (0, 0, 2), then (2, 0, 0) by the
  // yaw of 90, then (3, 2, 3).
  EXPECT_LT(distance(transformPoint(street.GetLocalToWorld(), {0, 0, 1}), {3, 2, 3}), 1e-5f);
  const auto lamp = street.GetComponent<StreetLamp>();
  ASSERT_TRUE(lamp);
  EXPECT_EQ(lamp->m_Size, Vector3(1, 2, 3));
  EXPECT_EQ(lamp->m_Colour, (Colour{1, 0, 0, 1}));
  EXPECT_TRUE(lamp->m_Kind == Lamp::eGas && lamp->m_Lit && lamp->m_Label == "two words" && lamp->m_Height == 4);
  EXPECT_EQ(lamp->m_neighbours, 2u) << "all objects exist before OnCreate is called";
  // Asking for the base type also finds the derived Lantern.
  const auto lantern = street.FindChild("Corner")->GetComponent<Lamp>();
  ASSERT_TRUE(lantern);
  // A single number fills all three coordinates.
  EXPECT_EQ(lantern->m_Size, Vector3(5));
  EXPECT_FALSE(lantern->IsEnabled() || lantern->GetObject().IsActive());
  // Corner names no layer and takes that of Street.
  EXPECT_EQ(lantern->GetObject().GetLayer(), 8);
}

TEST_F(ObjectTemplateTest, ReportsErrorsWithTheirLine) {
  for (const char* line : {"Torch", "Lamp m_Heat=1", "Lamp m_Size=1,2", "Lamp m_Size=big", "Lamp m_Lit=yes",
                           "Lamp m_Kind=gas", "place 1 2", "place 1 2 3 tilt=4", "colour red", "object"}) {
    try {
      ObjectTemplate::Read(std::string("object A {\n") + line + "\n}", "A.objects");
      ADD_FAILURE() << line;
    } catch (const SourceError& error) {
      // The faulty line is the second of the text, so the message has to start with the file name
      // and 2. rfind from position 0 tests just the beginning.
      EXPECT_EQ(std::string(error.what()).rfind("A.objects:2: ", 0), 0u) << error.what();
    }
  }
  // A template holds exactly one outermost object, so two are refused as well as none.
  EXPECT_THROW(ObjectTemplate::Read("object A\nobject B", "A"), SourceError);
  EXPECT_THROW(ObjectTemplate::Read("", "A"), SourceError);
}

TEST_F(ObjectTemplateTest, ANestedTemplateCanBeOverridden) {
  Write("Prefabs/Lamp.objects", "object Lamp {\n place 9 9 9 scale=3\n Lamp m_Lit=1 m_Size=1\n object Flame\n }");
  Write("Prefabs/House.objects",
        "object House {\n use Prefabs/Lamp Door {\n place 0 1 0\n Lamp m_Size=7\n Lantern\n }\n }");
  SceneObject* house = Scenes::Instantiate("Prefabs/House", Vector3(5, 0, 0), identityRotation());
  ASSERT_TRUE(house);
  SceneObject* door = house->FindPath("Door");
  ASSERT_TRUE(door && door->FindChild("Flame"));
  // The position 0 1 0 replaces the 9 9 9 of the lamp and is relative to the house at x = 5. The
  // scale is not mentioned again and stays 3.
  EXPECT_LT(distance(door->GetPosition(), {5, 1, 0}), 1e-5f);
  EXPECT_EQ(door->GetLocalScale(), Vector3(3));
  // Naming Lamp again changes the existing component, while Lantern is a new one, which makes two.
  EXPECT_EQ(door->GetComponents().size(), 2u);
  EXPECT_TRUE(door->GetComponent<Lamp>()->m_Lit);
  EXPECT_EQ(door->GetComponent<Lamp>()->m_Size, Vector3(7));
}

TEST_F(ObjectTemplateTest, InvalidAndRecursiveTemplatesAreHandled) {
  // Uses itself twice, so each level would double the number of objects. Nesting has to stop early
  // to stay below 20.
  Write("Prefabs/Snake.objects",
        "object Snake {\n use Prefabs/Snake\n use Prefabs/Snake\n use Prefabs/Missing Tail\n }");
  Write("Prefabs/Broken.objects", "object Broken {");
  SceneObject* snake = Scenes::Instantiate("Prefabs/Snake");
  ASSERT_TRUE(snake);
  EXPECT_LT(Scenes::GetObjectCount(), 20u);
  EXPECT_TRUE(snake->FindChild("Tail")) << "a missing template leaves an empty object";
  EXPECT_EQ(Scenes::Instantiate("Prefabs/Broken"), nullptr);
  EXPECT_EQ(Scenes::Instantiate("Prefabs/Missing"), nullptr);
}

TEST_F(ObjectTemplateTest, ASceneAppearsOnlyWhenItIsFullyLoaded) {
  std::string text = "object SceneRoot {\n";
  for (int i = 0; i < 500; i++) text += " object Tree {\n  Lamp\n }\n";
  Write("Scenes/World.objects", text + "}\nobject Second {\n Lamp\n}\n");
  const auto loading = Scenes::LoadAdditive("World");
  const auto missing = Scenes::LoadAdditive("Nowhere");
  int frames = 0;
  // The limit of 100 frames keeps a load that does not finish from hanging the test.
  for (; !loading->done && frames < 100; frames++) {
    EXPECT_TRUE(Scenes::GetRoots().empty() && !loading->root && !Scenes::Find("SceneRoot"));
    Scenes::Step();
    Scenes::EndFrame();
  }
  EXPECT_GT(frames, 2);
  ASSERT_TRUE(loading->root);
  EXPECT_EQ(loading->root, Scenes::Find("/SceneRoot"));
  EXPECT_TRUE(loading->root->IsActive());
  EXPECT_EQ(loading->root->GetChildCount(), 500u);
  // 500 trees and Second have a lamp each. With SceneRoot, which has none, that makes 502 objects.
  EXPECT_EQ(Scenes::FindAll<Lamp>().size(), 501u);
  EXPECT_EQ(Scenes::GetObjectCount(), 502u);
  EXPECT_TRUE(missing->done && missing->failed && !missing->root);

  loading->root->Destroy();
  // Destroy takes effect at the end of the frame. Second is an outermost object of its own and
  // remains.
  Scenes::EndFrame();
  EXPECT_EQ(Scenes::GetObjectCount(), 1u);
  EXPECT_TRUE(Scenes::LoadNow("World"));
  EXPECT_FALSE(Scenes::LoadNow("Nowhere"));
}

}  // namespace
