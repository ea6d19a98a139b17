// Registers this module's classes for reflection, so that XML templates and scripts can use them by name. For scripts
// only, it also registers classes of lower layers, which don't know about scripts: the stage, the match's tables and
// the schema.
#pragma once

namespace hc {

void DescribeScript();

// The parts of DescribeScript(), which calls all of them.
void DescribeChunks();
void DescribeStageForScripts();
void DescribeScheduler();
void DescribeMatchTables();
void DescribeRosterTables();
void DescribeTuningTables();
void DescribeSchema();

}  // namespace hc
