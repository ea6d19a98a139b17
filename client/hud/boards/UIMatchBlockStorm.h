// The HUD of the block storm mode: the score, the score needed for the next star, and the stars won so far.
#pragma once

#include <vector>

#include "client/hud/boards/UIMatchStorm.h"

namespace hc {

class Sprite;

class UIMatchBlockStorm : public UIMatchStorm {
public:
    int32_t score() const { return _score; }
    void set_score(int32_t score);
    int32_t maxScore() const { return _maxScore; }
    void set_maxScore(int32_t maxScore);
    // Lights the first `count` stars. A lit star stays lit.
    void set_starNum(uint32_t count);

    void set_leftScore(int32_t score) override { set_score(score); }
    void set_rightScore(int32_t score) override {}
    void set_digitCount(int32_t count) override { Unsupported("digitCount"); }
    SceneObject* leftBall() const override { Unsupported("leftBall"); }
    SceneObject* rightBall() const override { Unsupported("rightBall"); }
    ScoreBoard_new* leftScoreBoard() const override { Unsupported("leftScoreBoard"); }
    ScoreBoard_new* rightScoreBoard() const override { Unsupported("rightScoreBoard"); }
    UIMatchMessageBlob* m_msgHomeBlobs() const override { Unsupported("m_msgHomeBlobs"); }
    UIMatchMessageBlob* m_msgAwayBlobs() const override { Unsupported("m_msgAwayBlobs"); }

protected:
    void OnLateUpdate(const StageTime& time) override;

private:
    void MakeRow(size_t scorePlaces, size_t places);

    int32_t _score = 0;
    int32_t _maxScore = 0;
    // The two scores, such as "12/30", from left to right. The first digit is part of the XML template, and the others
    // are copies of it.
    std::vector<Ref<Sprite>> digits;
    bool digitInvalidate = true;  // whether the digits must be created again
};

}  // namespace hc
