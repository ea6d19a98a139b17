// Has the phone show adverts, and hears how a rewarded one ended. The reward itself is the affair of the hall's script
// and the platform server.
#pragma once

#include <functional>
#include <string>

#include "client/common/ComponentSingleton.h"

namespace hc {

class AdManager : public ComponentSingleton<AdManager> {
public:
    enum class AdPat { ADMOB, CHUANSHANJIA };
    enum class AdType { BANNER, REWARD, INSERT, OPEN };
    enum class ErrorCode { SUCCESS, FAILED, NOTLOGIN, NOTPAYSUPPORTED };

    static AdManager* GetInstance() { return Existing(); }

    // `luafunc` runs whenever the phone says that one was watched to its end, until the next takes its place.
    void ShowRewardAd(const std::string& adId, std::function<void()> luafunc);
    void ShowBannerAd(const std::string& adId) const { Show("showBannerAd", adId); }
    void showOpenAd(const std::string& adId) const { Show("showOpenAd", adId); }
    void showInsertAd(const std::string& adId) const { Show("showInsertAd", adId); }

    // From the phone: a JSON object with "adPat", "adType" and "params"; the last is itself JSON, written as a text.
    void AdManagerCallback(const std::string& param);

protected:
    void OnCreated() override;

private:
    void Show(std::string_view function, const std::string& adId) const;
    void OnRewardAdEnded(AdPat network, int code) const;

    std::function<void()> luaFunc;
    AdPat currPat = AdPat::ADMOB;
};

}  // namespace hc
