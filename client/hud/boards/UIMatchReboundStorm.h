// The HUD of the rebound storm: both scores, in four digits each.
#pragma once

#include <array>

#include "client/hud/boards/UIMatchStorm.h"

namespace hc {

class Sprite;

class UIMatchReboundStorm : public UIMatchStorm {
public:
    UIMatchReboundStorm() { _spritePrefix = "s_"; }

    void set_leftScore(int32_t score) override { m_left.score = score; }
    void set_rightScore(int32_t score) override { m_right.score = score; }
    void set_digitCount(int32_t count) override {}
    SceneObject* leftBall() const override { return nullptr; }
    SceneObject* rightBall() const override { return nullptr; }
    ScoreBoard_new* leftScoreBoard() const override { return nullptr; }
    ScoreBoard_new* rightScoreBoard() const override { return nullptr; }
    UIMatchMessageBlob* m_msgHomeBlobs() const override { return nullptr; }
    UIMatchMessageBlob* m_msgAwayBlobs() const override { return nullptr; }

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    struct Side {
        int32_t score = 0;
        std::array<Ref<Sprite>, 4> digits;  // from right to left: units, tens, hundreds, thousands
    };

    Side m_left, m_right;
};

}  // namespace hc
