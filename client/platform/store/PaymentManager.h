// Buys offers from the recharge table in the phone's store. The client credits nothing itself. It keeps the store's
// receipt (Receipts.h), and sends it to the platform server at once, and again after each login or reconnection, until
// the server confirms it: the response then has the `result` 0.
//
// The response doesn't say which receipt it is for. So only one receipt is sent at a time, and only on the connection
// through which the player has logged in.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/platform/store/Receipts.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"

namespace hc {
class NetworkConn;
class Pack;
}  // namespace hc

namespace SDKManager {

class PaymentManager : public hc::Singleton<PaymentManager> {
public:
    using PayCallBack = std::function<void(const std::string&)>;
    // Not used. The platform's error codes are in ErrorID.proto.
    enum class PayRetErrorCode {
        Success,
        WrongParm,
        LogtimeOut,
        OrderFail,
        GetItemFail,
        DistributeGoodsFail,
        DistributeGoodsSucc,
        OrderFailError = 1138,
        DistributeFailError0,
        DistributeFailError1,
        DistributeFailError2,
    };

    uint32_t ZoneId = 0;                      // the server area that the player chose
    std::optional<hc::Recharge> rechargData;  // the offer that the player is buying
    hc::msg::RechargeActionType rechargeActionType{};
    PayCallBack OnPayedMonth;

    ~PaymentManager();

    // --- called by the hall
    // Starts a purchase. If there is no offer with this id, shows a message and returns false. If the store hasn't
    // answered the last order yet, only shows the wait spinner again, for up to 30 s after that order. `callback` is
    // never called: the purchased goods appear in the account's data.
    bool Pay(uint32_t id, const PayCallBack& callback = {});
    void ShowPayWindow(uint32_t id) const;
    // Only stores which membership the player wants to renew. Doesn't start a purchase.
    void PayMonth(int32_t index, PayCallBack callback);
    const std::string& GetPfkey() const { return pfKey; }

    // --- called by the store
    // Receives the receipt of a purchase, `token`. The phone sends it again until it is saved to disk.
    void SetPayTokens(const std::string& token, const std::string& pf, const std::string& pfkey);
    // Set `isCancelled` if it was certainly the latest order that has ended, because the player has cancelled it.
    void OnPayFailed(bool isCancelled);

    // --- called by the login
    // Also starts the timer for ConsumeAgain().
    void OnLoginSDK();
    void RegisterPay();
    void CheckOnPayResult();

    // Queues a stored receipt for the platform server. It is sent after the responses to all earlier receipts.
    // `payAction` becomes the request's `action_type`. If it is 0, and the player has neither logged in nor paid since
    // the last response, the receipt isn't queued. It stays stored, and is sent after the next login.
    void OnPaySuccess(uint32_t payAction, const std::string& _payToken);

    // Returns the offer's id in this build's store. Empty in a build without a store.
    static std::string ProductOf(const hc::Recharge& offer);
    static bool checkNeedSdkPay();

private:
    struct Check {
        hc::Receipt receipt;
        uint32_t action = 0;
    };

    void Order(const std::string& product);
    void ShowStoreSpinner();
    // Returns how long the player can't order again, because the store is still working on his last order.
    double OrderSecondsLeft() const;
    void ConsumePurchases();
    void ConsumeAgain();
    void StopConsumingAgain();
    void ReportPayment();
    bool IsLoggedIn() const;
    void SendNext();
    void HandlerOnPayResult(const hc::Pack& pack);
    void StopWait();

    std::weak_ptr<hc::NetworkConn> m_line;
    std::deque<Check> m_checks;           // receipts to check; the first one has been sent
    std::set<std::string> m_newReceipts;  // receipts of this run. If the platform refuses one, the player is told once
    hc::Subscription m_answers;
    bool m_isRegistered = false;
    bool m_isSpinnerShown = false;
    bool m_isConsumptionDue = false;
    bool m_isNewLogin = false;                      // whether the next entry follows a login, not a reconnection
    std::optional<double> m_failedAt;               // StageTime::realNow of a failed order that may still be delivered
    std::map<std::string, double> m_orderTimeouts;  // by account: StageTime::realNow at which it may order again
    double m_orderedAt = 0;                         // Clock::Seconds() of the latest order
    double m_requestedAt = 0;                       // Clock::Seconds() when a receipt was last sent to the platform
    std::string pfKey;
    bool payedFlag = false;
};

}  // namespace SDKManager
