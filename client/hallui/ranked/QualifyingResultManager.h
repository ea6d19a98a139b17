// Runs the screen after a ranked match, in two passes. The first pass shows how the match changed the grade, and which
// scream points it brought. Then the account's scores are updated. If the points have won or saved a star, a second
// pass shows that. Two panels show the animations; this class only decides their order.
#pragma once

#include <cstdint>
#include <vector>

#include "base/EnumNames.h"
#include "stage/objects/Component.h"

namespace hc {

class QualifyingNewerConfig;
class UIQualifyingResultPanel;
class UIScreamScoreResultPanel;

enum class ResultStep {
    GENERATE_STAR,
    MOVE_STAR,
    SHOW_PROCESS,
    PLAY_DAN,
    PROTECT_DAN,
    UPGRADE_FORUPDATE_DATA,
    PLAY_ACHIVE_LIST,
    ADD_STAR_FORREDUCE,
    REMOVE_STAR_FORREDUCE,
    SHOW_ALL
};
HC_ENUM_NAMES(ResultStep, GENERATE_STAR, MOVE_STAR, SHOW_PROCESS, PLAY_DAN, PROTECT_DAN, UPGRADE_FORUPDATE_DATA,
              PLAY_ACHIVE_LIST, ADD_STAR_FORREDUCE, REMOVE_STAR_FORREDUCE, SHOW_ALL)

class QualifyingResultManager : public Component {
public:
    using Step = ResultStep;

    // Returns the steps for three scores: before the match, after it, and after its scream points.
    static std::vector<Step> _BuildAnimationQueue(const QualifyingNewerConfig& grades, uint32_t before,
                                                  uint32_t afterMatch, uint32_t afterScream);

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    Routine PlayAnimation(std::vector<Step> queue);
    Routine PlayAnimationByStep(Step step);
    Routine ShowAll();

    Ref<UIQualifyingResultPanel> _rightPanel;
    Ref<UIScreamScoreResultPanel> _leftPanel;
    bool _isProectMode = false;
};

}  // namespace hc
