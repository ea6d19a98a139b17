#include "client/platform/store/PaymentManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/MainPlayer.h"
#include "client/account/ServerManager.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/PhoneServices.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/net/SocketTCP.h"
#include "client/platform/JsonText.h"
#include "client/platform/LoginManager.h"
#include "client/platform/LoginPayBridge.h"
#include "client/platform/ServiceSettings.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/ui/Popups.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Stores.h"
#include "stage/objects/World.h"

namespace SDKManager {

using namespace hc;
using SDKDefine::ShowPat;

namespace {

constexpr uint32_t kPayAction = 1;
constexpr double kStoreTimeoutSeconds = 30;
constexpr double kSecondsToPay = 2;  // nobody pays faster
constexpr int kMostRequests = 4;     // after so many without a response, a receipt is rarely sent again
// After a reconnection, such a receipt is sent only if no receipt has been sent for so long.
constexpr double kSecondsBetweenTrials = 600;
constexpr float kPlatformTimeoutSeconds = 30;  // the platform may have to ask the store about the receipt
constexpr double kSecondsToDeliver = 60;       // from a login until the store has delivered all that was paid for
constexpr double kSecondsAfterFailure = 300;   // from a failed order until the store no longer delivers it

const Recharge* FindOfferOrShowTip(uint32_t id) {
    const Recharge* const offer = ConfigManager::GetConfig<VipPrivilegeConfig>()->recharges.Find(id);
    if (!offer) CommonFunction::ShowTip(CommonFunction::GetConstString("PAY_CFG_WP"));
    return offer;
}

std::string PayRequest(const std::string& product) {
    const std::shared_ptr<AreaInfo> area = ServerManager::Instance().CurrentChooseArea;
    return JsonDump(nlohmann::ordered_json{{"AccountID", MainPlayer::Instance().AccountID()},
                                           {"evaluation", "1"},
                                           {"serverid", std::to_string(area ? area->AreaID : 0)},
                                           {"currencyCode", "USD"},
                                           {"amount", "1"},
                                           {"chargeid", product},
                                           {"ag_type", "fixed"}});
}

// Sends the request, and then deletes the network's copy of it. Otherwise the network would send it again after a
// reconnection, and the second response would be mistaken for the next receipt's. The network's wait spinner is hidden,
// too, because it would time out too soon.
void SendOnce(const msg::CheckRechargeInfoReq& request) {
    UIWait* const wait = UIWait::Current();
    const bool wasWaiting = wait && wait->m_bWaiting;
    Links::Instance().SendToPlatform(msg::MsgID::CheckRechargeInfoReqID, request);
    const std::optional<ResendPack> copy = SocketTCP::GetLastResendPack();
    if (!copy || copy->msgID != msg::MsgID::CheckRechargeInfoReqID) return;
    SocketTCP::RemoveCache(*copy);
    if (wait && !wasWaiting) wait->StopWait();
}

}  // namespace

std::string PaymentManager::ProductOf(const Recharge& offer) {
    const ShowPat store = GlobalConst::Instance().showPat;
    return store == ShowPat::HUAWEI ? offer.iap_pid : store == ShowPat::GOOGLE ? offer.google_pid : "";
}

bool PaymentManager::checkNeedSdkPay() {
    return std::ranges::count(SDKDefine::NeedSdkPays, GlobalConst::Instance().showPat) > 0;
}

// --- called by the hall

bool PaymentManager::Pay(uint32_t id, const PayCallBack& callback) {
    const Recharge* const offer = FindOfferOrShowTip(id);
    if (!offer) return false;
    if (OrderSecondsLeft() > 0) {
        // Something else has hidden the spinner, for example a reconnection.
        ShowStoreSpinner();
        return true;
    }
    rechargData = *offer;
    if (checkNeedSdkPay()) Order(ProductOf(*offer));
    return true;
}

void PaymentManager::Order(const std::string& product) {
    m_orderTimeouts[MainPlayer::Instance().AccountID()] = World::Instance().time().realNow + kStoreTimeoutSeconds;
    m_orderedAt = Clock::Seconds();
    ShowStoreSpinner();
    Receipts::Instance().NoteOrder(MainPlayer::Instance().AccountID());
    try {
        LoginPayBridge::pay(product, PayRequest(product), GlobalConst::Instance().showPat);
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("The store takes no order: {0}", exception.what());
        OnPayFailed(true);
        CommonFunction::ShowTip(CommonFunction::GetConstString("PAY_RET_WP"));
    }
}

// Blocks taps until the open order times out. The player may take a while to pay, so that time-out doesn't count as a
// lost connection.
void PaymentManager::ShowStoreSpinner() {
    if (UIWait* const wait = UIWait::Current()) wait->ShowPatiently(static_cast<float>(OrderSecondsLeft()));
    m_isSpinnerShown = true;
}

double PaymentManager::OrderSecondsLeft() const {
    const auto his = m_orderTimeouts.find(MainPlayer::Instance().AccountID());
    return his == m_orderTimeouts.end() ? 0 : std::max(0.0, his->second - World::Instance().time().realNow);
}

void PaymentManager::ShowPayWindow(uint32_t id) const {
    FindOfferOrShowTip(id);
}

void PaymentManager::PayMonth(int32_t index, PayCallBack callback) {
    using enum msg::RechargeActionType;
    OnPayedMonth = std::move(callback);
    rechargeActionType = index <= 0 ? RECHARGE_ACTION_RENEW_DOVRA_VIP : RECHARGE_ACTION_RENEW_DOVRA_SVIP;
}

// --- called by the store

void PaymentManager::SetPayTokens(const std::string& token, const std::string& pf, const std::string& pfkey) {
    if (token.empty()) return Debug::LogWarning("The store's receipt is empty.");
    Receipts& receipts = Receipts::Instance();
    const bool isNew = receipts.AddFromStore({MainPlayer::Instance().AccountID(), token, pf});
    if (isNew) {
        m_newReceipts.insert(token);
        m_failedAt.reset();
        m_orderTimeouts.erase(MainPlayer::Instance().AccountID());
    }
    if (receipts.isSaved()) CallPhoneService("LoginPay", "onReceiptKept", {token});
    pfKey = pfkey;
    if (isNew) ReportPayment();
    OnPaySuccess(kPayAction, token);
    // The purchase is over, and the player now waits for the platform server. So a time-out of this spinner counts as a
    // lost connection.
    UIWait* const wait = UIWait::Current();
    if (!isNew || !wait || !wait->m_bJustShow) return;
    wait->StopWait();
    if (!m_checks.empty()) wait->ShowWait(false, -1, kPlatformTimeoutSeconds);
}

// Hides the wait spinner only if it is shown for a purchase. Responses to old receipts may also arrive while the player
// waits for something else.
void PaymentManager::StopWait() {
    if (std::exchange(m_isSpinnerShown, false)) CommonFunction::StopWaitUI();
}

void PaymentManager::OnPayFailed(bool isCancelled) {
    StopWait();
    // A store refuses an order at once if the same product is in an older order whose payment is pending.
    const bool isRefused = OrderSecondsLeft() > kStoreTimeoutSeconds - kSecondsToPay;
    m_orderTimeouts.erase(MainPlayer::Instance().AccountID());
    rechargData.reset();
    Receipts& receipts = Receipts::Instance();
    isCancelled || isRefused ? receipts.CancelOrder() : receipts.FailOrder();
    // If the player was in the store's own window, `realNow` stood still, and he may have paid. A store may report a
    // failure, and deliver later. So the order was refused at once only if even the clock says so.
    const bool isAtOnce = isRefused && Clock::Seconds() < m_orderedAt + kSecondsToPay;
    if (!isAtOnce && !isCancelled) m_failedAt = World::Instance().time().realNow;
    if (!isCancelled) StopConsumingAgain();
    // The store may also refuse an order because an earlier consumption has failed.
    if (isAtOnce && !isCancelled && !receipts.hasOpenOrder()) m_isConsumptionDue = true;
    ConsumePurchases();
}

// Lets the store sell the confirmed products again. This concerns all purchases on this device, so it waits until the
// platform has confirmed each of them or called it invalid on five days, and until the store has answered the open
// order. After a failure that may have been a payment, it waits for the next receipt, or for ConsumeAgain().
void PaymentManager::ConsumePurchases() {
    if (!m_isConsumptionDue || m_failedAt) return;
    if (Receipts::Instance().hasOpenReceipt() || OrderSecondsLeft() > 0) return;
    m_isConsumptionDue = false;
    LoginManager::Instance().consumeItems();
}

// Called a minute after each login, but not if an order has failed since. The last consumption may have failed. The
// store then refuses to sell the product again, and if it does so in its own window, that looks like any other failure.
void PaymentManager::ConsumeAgain() {
    const Receipts& receipts = Receipts::Instance();
    if (receipts.hasOpenReceipt() || receipts.hasOpenOrder()) return;
    m_failedAt.reset();
    m_isConsumptionDue = true;
    ConsumePurchases();
}

PaymentManager::~PaymentManager() {
    StopConsumingAgain();
}

void PaymentManager::StopConsumingAgain() {
    if (Scheduler* const scheduler = Scheduler::Existing()) {
        scheduler->RemoveUnScaleTimer(Scheduler::Call<&PaymentManager::ConsumeAgain>(*this));
    }
}

void PaymentManager::ReportPayment() {
    constexpr int kSource = 2;
    const std::optional<Recharge> offer = std::exchange(rechargData, std::nullopt);
    const std::shared_ptr<AreaInfo> area = ServerManager::Instance().CurrentChooseArea;
    if (!offer ||
        (area && std::ranges::count(ServiceSettings::Instance().areasWithoutPaymentReports, area->Name) > 0)) {
        return;
    }
    UmengSdk::Instance().pay(offer->recharge / 100.0, kSource, static_cast<int>(offer->diamond));
}

// --- called by the login

void PaymentManager::OnLoginSDK() {
    payedFlag = m_isNewLogin = true;
    StopConsumingAgain();
    const double now = World::Instance().time().realNow;
    const double wait =
        m_failedAt ? std::max(kSecondsToDeliver, *m_failedAt + kSecondsAfterFailure - now) : kSecondsToDeliver;
    Scheduler::Instance().AddUnscaleTimer(static_cast<float>(wait), false,
                                          Scheduler::Call<&PaymentManager::ConsumeAgain>(*this));
}

// --- requests to the platform

void PaymentManager::RegisterPay() {
    if (std::exchange(m_isRegistered, true)) return;
    m_answers = Links::Instance().platHandler.RegisterHandler(
        msg::MsgID::CheckRechargeInfoRspID, [this](const PackPtr& pack) { HandlerOnPayResult(*pack); });
}

void PaymentManager::CheckOnPayResult() {
    if (!IsLoggedIn()) m_checks.clear();  // no response can come on the old connection any more
    m_line = Links::Instance().m_platConn;
    const bool isNewLogin = std::exchange(m_isNewLogin, false);
    const bool sendsAll = isNewLogin || Clock::Seconds() >= m_requestedAt + kSecondsBetweenTrials;
    for (const Receipt& receipt : Receipts::Instance().Of(MainPlayer::Instance().AccountID())) {
        // The platform may hang up at a receipt. If it were sent after each entry, the player couldn't play any more.
        if (sendsAll || receipt.unanswered < kMostRequests) OnPaySuccess(kPayAction, receipt.token);
    }
}

bool PaymentManager::IsLoggedIn() const {
    const std::shared_ptr<NetworkConn> line = m_line.lock();
    return line && line == Links::Instance().m_platConn;
}

void PaymentManager::OnPaySuccess(uint32_t payAction, const std::string& _payToken) {
    if (payAction > 0 || !IsLoggedIn()) payedFlag = true;
    if (!IsLoggedIn()) return Debug::LogWarning("Network Not Connect Return");
    if (!payedFlag) return Debug::Log("PayedFlag Flase Return");

    const std::vector<Receipt> kept = Receipts::Instance().Of(MainPlayer::Instance().AccountID());
    const Receipt* const receipt = FindIf(kept, [&](const Receipt& each) { return each.token == _payToken; });
    if (!receipt || FindIf(m_checks, [&](const Check& each) { return each.receipt.token == _payToken; })) return;
    m_checks.push_back({*receipt, payAction});
    if (m_checks.size() == 1) SendNext();
}

void PaymentManager::SendNext() {
    if (m_checks.empty()) return;
    const LoginManager& login = LoginManager::Instance();
    const Check& check = m_checks.front();
    const msg::CheckRechargeInfoReq request{
        .acc_id = MainPlayer::Instance().AccountID(),
        .openid = login.open_id,
        .openkey = "",
        .pay_token = check.receipt.token,
        .appid = ServiceSettings::Instance().storeAppId,
        .pf = check.receipt.pf,
        .zoneid = std::to_string(ZoneId),
        .pfkey = pfKey,
        .plat_id = static_cast<uint32_t>(login.GetPlatId()),
        .action_type = check.action,
        .session_token = login.accessToken,
    };
    Receipts::Instance().NoteRequest(check.receipt.token);
    m_requestedAt = Clock::Seconds();
    SendOnce(request);
    rechargeActionType = msg::RechargeActionType::RECHARGE_ACTION_CHECK;
}

void PaymentManager::HandlerOnPayResult(const Pack& pack) {
    if (OrderSecondsLeft() == 0) StopWait();  // an open order waits on: this answer is for an older receipt
    const auto answer = pack.Deserialize<msg::CheckRechargeInfoRsp>();
    payedFlag = false;
    Debug::LogFormat("acc_id:{0} rechargeChange:{1} sumRecharge:{2}", answer.acc_id.value_or(""), answer.rechargeChange,
                     answer.sumRecharge);
    if (m_checks.empty()) return;
    const Receipt receipt = m_checks.front().receipt;
    m_checks.pop_front();
    const bool isInvalid = answer.result == static_cast<uint32_t>(msg::ErrorID::RECHARGE_TOKEN_ERROR);
    if (answer.result != 0) Receipts::Instance().NoteResponse(receipt.token, isInvalid);
    // The platform may already have credited a receipt that it can't confirm yet.
    if (answer.result == 0 || answer.rechargeChange > 0) m_newReceipts.erase(receipt.token);
    if (answer.result == 0) {
        Receipts::Instance().Remove(receipt.account, receipt.token);
        Debug::Log("HandlerOnPayResult succ");
        m_isConsumptionDue = true;
        ConsumePurchases();
    } else if (!ClientStatus::Instance().isInMatch() && m_newReceipts.erase(receipt.token) > 0) {
        // During a match, a message box would cover the controls. The player is told when the receipt is refused again
        // outside a match, if he hasn't restarted the game.
        //
        // The same text is used for every code, because most codes' texts ask the player to try again. He would pay
        // twice.
        CommonFunction::ShowErrorMsg(msg::ErrorID::RECHARGE_TOKEN_ERROR);
    }
    if (IsLoggedIn()) SendNext();
}

}  // namespace SDKManager
