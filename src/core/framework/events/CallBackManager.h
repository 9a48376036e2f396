#pragma once
#include <array>
#include <cstring>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/framework/events/EventData.h"
#include "engine/objects/Ref.h"

// Lists of callbacks by id.
class CallBackManager {
 public:
  // A member function bound to an object: `{this, &Building::OnBuildingMoved}`. It takes the event's data or nothing.
  // The object must be Referable, like components and interface nodes; once it is destroyed it is not called any more.
  class CallBackDelegate {
   public:
    CallBackDelegate() = default;
    template <class T, class Owner>
      requires std::is_base_of_v<Owner, T>
    CallBackDelegate(T* receiver, void (Owner::*operation)(const EventData&)) {
      Bind<Owner>(receiver, operation);
    }
    template <class T, class Owner>
      requires std::is_base_of_v<Owner, T>
    CallBackDelegate(T* receiver, void (Owner::*operation)()) {
      Bind<Owner>(receiver, operation);
    }

    bool IsAlive() const { return m_call && m_receiver; }
    void Call(const EventData& data) const { m_call(m_owner, m_operation, data); }
    // Whether both call the same member function of the same object, even if one was bound through a base class.
    bool operator==(const CallBackDelegate& other) const {
      return m_receiver == other.m_receiver && m_owner == other.m_owner && m_operation == other.m_operation;
    }

   private:
    // Storage for any member function pointer, kept as bytes so that it can be compared across types.
    using Operation = std::array<unsigned char, sizeof(void (CallBackDelegate::*)())>;

    template <class Owner, class T, class Member>
    void Bind(T* receiver, Member operation) {
      static_assert(sizeof(Member) == sizeof(Operation));
      m_receiver = receiver;
      m_owner = static_cast<Owner*>(receiver);
      if (operation) m_call = &CallMember<Owner, Member>;
      std::memcpy(m_operation.data(), &operation, sizeof operation);
    }
    template <class Owner, class Member>
    static void CallMember(void* owner, const Operation& operation, const EventData& data) {
      Member member;
      std::memcpy(&member, operation.data(), sizeof member);
      if constexpr (std::is_invocable_v<Member, Owner&, const EventData&>)
        (static_cast<Owner*>(owner)->*member)(data);
      else
        (static_cast<Owner*>(owner)->*member)();
    }

    Ref<Referable> m_receiver;
    void* m_owner = nullptr;  // the part of the receiver whose class declares the operation
    void (*m_call)(void*, const Operation&, const EventData&) = nullptr;
    Operation m_operation{};
  };

  // A second registration of the same callback changes nothing.
  void RegisterForCallBack(const CallBackDelegate& callBack, std::string_view callBackID);
  void DeRegisterForCallBack(const CallBackDelegate& callBack, std::string_view callBackID);

  // Calls all callbacks of the id in the order of registration. Callbacks may register and deregister others meanwhile:
  // a removed one is not called any more, a new one is called from the next trigger on.
  void TriggerCallBack(std::string_view callBackID, const EventData& data = {});

 private:
  struct CallBackData {
    std::vector<CallBackDelegate> m_CallBacks;
    int m_running = 0;  // nested triggers in progress; until they end, removed callbacks leave an empty entry
  };
  struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  std::unordered_map<std::string, CallBackData, TextHash, std::equal_to<>> m_CallBacks;
};
