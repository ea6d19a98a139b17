// Shows adverts through the phone, and receives the result of rewarded ones. The hall's script and the platform server
// grant the reward.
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

    // Shows a rewarded advert. `luafunc` is called whenever the phone reports that such an advert was watched to its
    // end. The next call of ShowRewardAd() replaces `luafunc`.
    void ShowRewardAd(const std::string& adId, std::function<void()> luafunc);
    void ShowBannerAd(const std::string& adId) const { Show("showBannerAd", adId); }
    void showOpenAd(const std::string& adId) const { Show("showOpenAd", adId); }
    void showInsertAd(const std::string& adId) const { Show("showInsertAd", adId); }

    // Called by the phone with a JSON object that has "adPat", "adType" and "params". The value of "params" is JSON
    // again, written as a text.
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
