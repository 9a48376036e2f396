/*
 * Fills an inbox message from the network's JSON or from the save, and acts on it. Parse and
 * DeSerialize both end in InterpretData, which derives the two flags from the payload. ClaimGift
 * and SendGift go by those flags to tell what kind of message it is.
 */
#include "services/social/SocialMessage.h"

#include <utility>

#include "core/framework/data/SaveGameFormat.h"
#include "economy/Economy.h"
#include "engine/base/Text.h"
#include "engine/files/Json.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/popups/PopupData.h"
#include "services/social/SocialNetworkManager.h"
#include "villagers/jobs/ScavengeDatabase.h"

// Serialize and DeSerialize both walk this table, so a new text field needs just one row; a
// changed key loses the text in existing saves.
static constexpr std::pair<const char*, std::string SocialMessage::*> kSavedTexts[] = {
    {"msgId", &SocialMessage::m_MsgID}, {"from", &SocialMessage::m_From}, {"fromID", &SocialMessage::m_FromID},
    {"msg", &SocialMessage::m_Message}, {"to", &SocialMessage::m_To},
};

void SocialMessage::Parse(const Json& request) {
  m_MsgID = request["id"].AsText(m_MsgID);
  m_Message = request["message"].AsText(m_Message);
  m_From = request["from"]["name"].AsText(m_From);
  m_FromID = request["from"]["id"].AsText(m_FromID);
  m_To = request["to"]["name"].AsText(m_To);
  if (request["data"].IsText()) m_Data.emplace(request["data"].AsText());
  InterpretData();
}

void SocialMessage::InterpretData() {
  if (!m_Data) return;
  // The value is trimmed and lowered, so " True " counts but "1" does not.
  m_ContainsRandomGift = m_Data->ContainsKey("randomGift") && toLower(trim((*m_Data)["randomGift"])) == "true";
  m_ContainsGiftRequest = m_Data->ContainsKey("request");
}

bool SocialMessage::ClaimGift() const {
  // A full store is reported before a reward is drawn; false keeps the message in the inbox for a
  // later try.
  if (Economy::Instance().IsStoreFull()) {
    queueNotice("UI_Inbox", "StoreFull");
    return false;
  }
  if (!m_ContainsRandomGift) return false;
  const ScavengeRewardData* reward =
      ScavengeDatabase::Instance().GetRandomRewardForLevel(Economy::Instance().XpLevelTruncated());
  if (!reward) return false;
  MenuLayerScavengePopup::SetData(*reward, nullptr);
  return true;
}

bool SocialMessage::SendGift() const {
  if (m_ContainsGiftRequest) SocialNetworkManager::Instance().Gift(m_FromID);
  return m_ContainsGiftRequest;
}

void SocialMessage::Serialize(Json& object) const {
  Json details;
  for (const auto& [key, field] : kSavedTexts) details.Set(SaveGameFormat::GetOptimisedID(key), this->*field);
  if (m_Data) {
    // An explicit object, since SocialData writes nothing when it is empty and DeSerialize
    // restores m_Data only from an object.
    Json data = Json::Object();
    m_Data->Serialize(data);
    details.Set(SaveGameFormat::GetOptimisedID("msgData"), std::move(data));
  }
  object.Set(SaveGameFormat::GetOptimisedID("msgDetails"), std::move(details));
}

void SocialMessage::DeSerialize(const Json& token) {
  const Json& details = SaveGameFormat::GetProperty(token, "msgDetails");
  for (const auto& [key, field] : kSavedTexts) this->*field = SaveGameFormat::GetProperty(details, key).AsText();
  if (const Json& data = SaveGameFormat::GetProperty(details, "msgData"); data.IsObject())
    m_Data.emplace().DeSerialize(data);
  // The flags are not saved, so they are derived again here.
  InterpretData();
}
