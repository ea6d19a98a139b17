// The displays around a player. Some are objects in the world: his name plate, the circle with his stamina and the
// arrow to the opponent whom he guards, and the last three seconds of the shot clock. Two widgets follow him on the
// screen: an icon when he has been outplayed, and the bar that times his shot. PlayerView shows his other markers.
#pragma once

#include "stage/objects/SceneObject.h"

namespace hc {

class NamePlate;
class Player;
class PlayerView;
class Sprite;

class PlayerInfoVisualizer {
public:
    // The player's view must have a body.
    PlayerInfoVisualizer(Player& owner, PlayerView& playerView);

    // Paths of the XML templates whose copies are taken from the object pools.
    static constexpr const char* kCircle = "prefab/indicator/circle";
    static constexpr const char* kPlate = "prefab/indicator/playerInfo";
    static constexpr const char* kCounter = "prefab/indicator/3SecCounter";
    static constexpr const char* kStrengthBar = "Prefab/GUI/StrengthBar";

    void Update();
    void LateUpdate();
    void SetActive(bool isActive);
    void ShowAsRival(bool isRival);
    void SetCircleHidden(bool isHidden);
    void ShowStrengthBar(bool isShow);  // only if the account has enabled it
    void ShowStaminaBar(bool isShow);
    void Destroy();  // gives all objects back to their pools; call this before the body is destroyed

    SceneObject* infoNode() const { return m_anchor.get(); }  // a UI object that follows the player's feet
    SceneObject* goPlayerInfo() const { return m_goPlayerInfo.get(); }
    SceneObject* goState() const { return m_goState.get(); }
    SceneObject* goCountDown() const { return m_goCountDown.get(); }
    SceneObject* circleGo() const { return m_circleGo.get(); }

private:
    SceneObject* TakeUnderModel(const char* path);
    void CreatePlate();
    void CreateStateIcon();
    void CreateCircle();
    void CreateStrengthBar();
    void PlacePlate(float headHeight);
    void UpdateStateIcon();
    void UpdateCountDown();
    void ShowCountDown(int seconds);
    void FollowOnScreen();
    void UpdateDefenceMarks();

    Player& m_owner;
    PlayerView& m_playerView;
    Ref<SceneObject> m_goPlayerInfo;
    Ref<NamePlate> m_plate;
    Ref<SceneObject> m_circleGo;
    Ref<SceneObject> m_anchor;
    Ref<SceneObject> m_goCountDown;
    Ref<SceneObject> m_defenceArrow;
    Ref<SceneObject> m_goState;
    Ref<SceneObject> m_uiStaminaBar;
    Ref<SceneObject> m_strengthBar;
    Ref<Sprite> m_uiPosition;
    Ref<Sprite> m_uiCountDown;
    Ref<Sprite> m_uiState;
    int m_cur3SecTime = 0;  // number that the countdown shows
};

}  // namespace hc
