// Buys rows of the recharge table in the phone's store. The client credits nothing: it keeps the store's receipt
// (Receipts.h) and shows it to the platform server, at every entry anew, until that has answered 0.
//
// The answer names no receipt. So only one is under way at a time, and only on the line by which the player entered.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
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

    uint32_t ZoneId = 0;                      // the area that the player chose
    std::optional<hc::Recharge> rechargData;  // what the store is being asked for
    hc::msg::RechargeActionType rechargeActionType{};
    PayCallBack OnPayedMonth;

    // --- from the hall
    // False, and a tip, for an id without a row. Nobody is called back: the purchase shows in the account.
    bool Pay(uint32_t id, const PayCallBack& callback = {});
    void ShowPayWindow(uint32_t id) const;
    // Only notes the wish.
    void PayMonth(int32_t index, PayCallBack callback);
    const std::string& GetPfkey() const { return pfKey; }

    // --- from the store
    // The store goes on holding a receipt until it is on our disk.
    void SetPayTokens(const std::string& token, const std::string& pf, const std::string& pfkey);
    void OnPayFailed();

    // --- from the login
    void OnLoginSDK() { payedFlag = true; }
    void RegisterPay();
    void CheckOnPayResult();

    // Sends a kept receipt, as soon as those before it are answered. Action 0 only does so after a login.
    void OnPaySuccess(uint32_t payAction, const std::string& _payToken);

    // As this build's store knows it; empty in a build without one.
    static std::string ProductOf(const hc::Recharge& offer);
    static bool checkNeedSdkPay();

private:
    struct Check {
        hc::Receipt receipt;
        uint32_t action = 0;
    };

    void Order(const std::string& product);
    void ReportPayment();
    bool IsEntered() const;
    void SendNext();
    void HandlerOnPayResult(const hc::Pack& pack);
    void StopWait();

    std::weak_ptr<hc::NetworkConn> m_line;
    std::deque<Check> m_checks;  // the first is under way
    hc::Subscription m_answers;
    bool m_isRegistered = false;
    bool m_isWaitedFor = false;
    std::string pfKey;
    bool payedFlag = false;
};

}  // namespace SDKManager
