// Runs the screen after a ranked match, in two passes. The first shows what the match itself did to the grade, and the
// scream points that it brought. If those gave a star, or saved one, the account's scores move on and a second pass
// shows that. The two panels draw; this only says what comes when.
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

    // For the scores before the match, after it, and after its scream points.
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
