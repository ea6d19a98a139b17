#include "matchcore/config/PlayerAnimAttribute.h"

#include <algorithm>
#include <initializer_list>
#include <pugixml.hpp>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// A key event's value stands in a child element of its own; a missing one reads as an element without attributes.
std::unique_ptr<KeyFrame> ReadKeyEvent(pugi::xml_node event) {
    const Name id(event.attribute("id").value());
    const auto frame = ParseStrict<int32_t>(event.attribute("x").value());
    const pugi::xml_node param = event.child("Param");

    if (id == KeyFrame_MoveToStartPos::ID) {
        return std::make_unique<KeyFrame_MoveToStartPos>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_Root2BallOffSet::ID) {
        return std::make_unique<KeyFrame_Root2BallOffSet>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_LayupShootPos::ID) {
        return std::make_unique<KeyFrame_LayupShootPos>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_Combo::ID) {
        return std::make_unique<KeyFrame_Combo>(frame, XmlGetAttr_Number(param, "x").truncate(),
                                                XmlGetAttr_Number(param, "y").truncate());
    }
    if (id == KeyFrame_Blockable::ID) return std::make_unique<KeyFrame_Blockable>(frame, XmlGetAttr_Int(param, "x"));
    if (id == KeyFrame_DefenderSpasticity::ID) {
        return std::make_unique<KeyFrame_DefenderSpasticity>(frame, XmlGetAttr_Int(param, "x"));
    }
    if (id == KeyFrame_RotateToAngle::ID) {
        const bool bWorld = XmlGetAttr_Number(event.child("WorldSpace"), "x") == IM::Number::one;
        return std::make_unique<KeyFrame_RotateToAngle>(frame, bWorld, XmlGetAttr_Number(param, "x"));
    }
    if (id == KeyFrame_RotateToBasket::ID) {
        const pugi::xml_node type = event.child("RotateType");
        return std::make_unique<KeyFrame_RotateToBasket>(frame, type ? XmlGetAttr_Int(type, "x") : 1,
                                                         XmlGetAttr_Int(event.child("Duration"), "x"));
    }
    return std::make_unique<KeyFrame>(id, frame);
}

}  // namespace

std::unique_ptr<AnimAttr> ReadAnimAttr(pugi::xml_node clip) {
    auto attr = std::make_unique<AnimAttr>();
    attr->strAnim = Name(clip.attribute("name").value());
    if (const auto offset = clip.attribute("dunkOffSet")) ReadLenient(offset.value(), attr->dunkOffSet);
    for (const pugi::xml_node event : clip.children("KeyEvent")) attr->keyFrame.push_back(ReadKeyEvent(event));
    return attr;
}

const KeyFrame* AnimAttr::GetKeyFrame(Name id) const {
    for (const auto& key : keyFrame) {
        if (key->id == id) return key.get();
    }
    return nullptr;
}

const AnimAttr* PlayerAnimAttribute::GetAnimAttrById(PlayerStateType state, Name clip) const {
    using enum PlayerStateType;
    const auto find = [clip](const AnimAttrs& family) { return family.Get(clip); };
    switch (state) {
        case eCrossOver:
        case eDefenseCross:
            return find(m_crossOver);
        case ePickup:
            return find(m_pickup);
        case eCatch:
            return find(m_catch);
        case eBackToStand:
        case eBackTurnRun:
        case eBackBlock:
        case eBackCompete:
        case eBackToBack:
        case eBackToBackForward:
            return find(m_backToBack);
        case eInterception:
            return find(m_interception);
        case eRebound:
            return find(m_rebound);
        case ePass:
            return find(m_pass);
        case eLayup:
            return m_layupNear.Get(clip, find(m_layupFar));
        case ePrepareToShoot:
        case eShoot:
            return find(m_shoot);
        case eDunk:
            return m_dunkNear.Get(clip, find(m_dunkFar));
        case eBlock:
            return find(m_block);
        case eBoxout:
            return find(m_boxout);
        case eFollowingDunk:
            return find(m_followingDunk);
        case eAlleyoopPass:
            return find(m_AlleyoopPass);
        case aAlleyoopDunk:
            return find(m_AlleyoopDunk);
        case eBoxoutTrunRound:
            return find(m_boxoutTurnRound);
        case eReboundingBall:
            return find(m_reboundingBall);
        default:
            Debug::LogErrorFormat("Unable to find state mapping:{0}", state);
            return nullptr;
    }
}

std::vector<const AnimAttr*> PlayerAnimAttribute::GetAnimAttr(PlayerStateType state) const {
    using enum PlayerStateType;
    const auto all = [](std::initializer_list<const AnimAttrs*> families) {
        std::vector<const AnimAttr*> clips;
        for (const AnimAttrs* family : families) {
            for (const auto& [_, attr] : *family) clips.push_back(attr);
        }
        return clips;
    };
    switch (state) {
        case eCrossOver:
            return all({&m_crossOver});
        case eCatch:
            return all({&m_catch});
        case eBackToStand:
        case eBackTurnRun:
        case eBackBlock:
        case eBackCompete:
        case eBackToBack:
        case eBackToBackForward:
            return all({&m_backToBack});
        case eInterception:
            return all({&m_interception});
        case ePass:
            return all({&m_pass});
        case eLayup:
            return all({&m_layupNear, &m_layupFar});
        case ePrepareToShoot:
        case eShoot:
            return all({&m_shoot});
        case eDunk:
            return all({&m_dunkNear, &m_dunkFar});
        case eBoxout:
            return all({&m_boxout});
        case eBoxoutTrunRound:
            return all({&m_boxoutTurnRound});
        case eReboundingBall:
            return all({&m_reboundingBall});
        default:
            return {};
    }
}

AnimAttrs* PlayerAnimAttribute::FindFamily(std::string_view family) {
    struct Family {
        std::string_view name;
        AnimAttrs PlayerAnimAttribute::*member;
    };
    static constexpr Family kFamilies[] = {
        {"Dunk_Near", &PlayerAnimAttribute::m_dunkNear},
        {"Dunk_Far", &PlayerAnimAttribute::m_dunkFar},
        {"Layup_Near", &PlayerAnimAttribute::m_layupNear},
        {"Layup_Far", &PlayerAnimAttribute::m_layupFar},
        {"Rebound", &PlayerAnimAttribute::m_rebound},
        {"Catch", &PlayerAnimAttribute::m_catch},
        {"Block", &PlayerAnimAttribute::m_block},
        {"Shoot", &PlayerAnimAttribute::m_shoot},
        {"CrossOver", &PlayerAnimAttribute::m_crossOver},
        {"BackToBack", &PlayerAnimAttribute::m_backToBack},
        {"Interception", &PlayerAnimAttribute::m_interception},
        {"PickBall", &PlayerAnimAttribute::m_pickup},
        {"Pass", &PlayerAnimAttribute::m_pass},
        {"FollowingDunk", &PlayerAnimAttribute::m_followingDunk},
        {"AlleyoopDunk", &PlayerAnimAttribute::m_AlleyoopDunk},
        {"AlleyoopPass", &PlayerAnimAttribute::m_AlleyoopPass},
        {"Boxout", &PlayerAnimAttribute::m_boxout},
        {"BoxoutTurnRound", &PlayerAnimAttribute::m_boxoutTurnRound},
        {"ReboundingBall", &PlayerAnimAttribute::m_reboundingBall},
    };
    const auto* at = std::find_if(std::begin(kFamilies), std::end(kFamilies),
                                  [family](const Family& known) { return known.name == family; });
    return at == std::end(kFamilies) ? nullptr : &(this->*at->member);
}

}  // namespace hc
