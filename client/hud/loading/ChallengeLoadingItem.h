// One player's card on the loading screen: who he is, and how far he has loaded. The number on it counts up to the
// progress that was set, and the bar follows it. Then `onProgressOver` is raised. The card also builds the player's
// model, which the match takes over.
#pragma once

#include <memory>
#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class ModelShowItem;
class PlayerModel;
class TweenNumber;

class ChallengeLoadingItem : public Component {
public:
    // Shows a role or a computer player by its id. Throws MissingError if no table has it.
    void set_ID(uint32_t id);
    void set_name(const std::string& name);
    void set_grade(uint32_t grade);
    void set_Vip(uint32_t level);
    // Shows the badge of a ranked score's grade. If `hasStar` is set, shows the badge of the highest grade instead.
    void ShowDanEffect(uint32_t score, bool hasStar);

    float progress() const { return m_progress; }  // 0 to 100
    void set_progress(float progress);

    // Builds the model of the card's player, in the clothes that were set on modelItem().
    void BuildModel() const;
    ModelShowItem& modelItem() const;
    static std::string getPosSprtieName(int32_t position);

    bool bMySide = false;
    bool fake = false;  // a computer player that passes for a person: his progress varies as if it came over a network
    Event<> onProgressOver;

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    void ShowSprite(std::string_view part, const std::string& spriteName, float scale) const;
    void ShowPortrait(const std::string& paint) const;
    void ShowProgress(float percent) const;

    Ref<TweenNumber> labelProgress;
    Subscription m_counted;
    float m_progress = 0;
    uint32_t m_modelID = 0;
};

}  // namespace hc
