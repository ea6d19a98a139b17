/*
 * Registers the tags and layer names with the engine. The list is written out by hand, so a tag
 * added to the header must be added here too, or Define won't register it.
 */
#include "client/common/TagDef.h"

#include "stage/objects/LayerAndTag.h"

namespace hc {

void TagDef::Define() {
    for (const std::string_view tag :
         {DynObj,     StaticObj,    Entrance, Exit,          Boundary, Triggers,   Trigger,
          NPCsRoot,   NPCsBornRoot, NPCsBorn, CharacterRoot, player,   basket,     basketStand,
          basketball, wayPoint,     GUIRoot,  playground,    bound,    groundline, CrossScene}) {
        Tag::Define(tag);
    }
    for (const std::string_view layer : {"UI", "GUI", "player", "Player", "points"}) Layer::Define(layer);
}

}  // namespace hc
