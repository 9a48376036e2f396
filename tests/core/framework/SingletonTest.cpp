/*
 * Checks two kinds of shared object: a service that is created when first asked for, and a scene
 * component that can be found only while it exists.
 */
#include <gtest/gtest.h>

#include "core/framework/SceneSingleton.h"
#include "core/framework/Singleton.h"
#include "engine/objects/Scenes.h"

namespace {

class Wallet : public Singleton<Wallet> {
  // The constructor is private, so the base class needs friendship to create the object.
  friend Singleton;
  Wallet() = default;
};
class Shop : public Singleton<Shop> {
  friend Singleton;
  Shop() : m_wallet(Wallet::Instance()) {}  // a constructor may use other services

 public:
  Wallet& m_wallet;
};

TEST(Singleton, IsCreatedOnFirstUse) {
  // Has to come before the first call of Instance, which creates the shop and, through its
  // constructor, the wallet.
  EXPECT_FALSE(Shop::IsInstanced() || Wallet::IsInstanced());
  Shop& shop = Shop::Instance();
  EXPECT_TRUE(Shop::IsInstanced() && Wallet::IsInstanced());
  EXPECT_EQ(&Shop::Instance(), &shop);
  EXPECT_EQ(&shop.m_wallet, &Wallet::Instance());
}

class Lighthouse : public SceneSingleton<Lighthouse> {};

TEST(SceneSingleton, KeepsTheFirstInstanceUntilItIsDestroyed) {
  EXPECT_EQ(Lighthouse::Instance(), nullptr);
  SceneObject& object = Scenes::CreateObject("Island");
  auto& first = object.AddComponent<Lighthouse>();
  object.AddComponent<Lighthouse>();
  EXPECT_EQ(Lighthouse::Instance(), &first);
  first.Destroy();
  // The second component is still attached but does not move up into the vacant place.
  EXPECT_EQ(Lighthouse::Instance(), nullptr);
}

}  // namespace
