// Makes this room's classes known by name, to templates and scripts; and for the scripts alone, what stands below the
// client and knows nothing of them: the stage, the match's tables and the schema.
#pragma once

namespace hc {

void DescribeScript();

// Its parts.
void DescribeChunks();
void DescribeStageForScripts();
void DescribeScheduler();
void DescribeMatchTables();
void DescribeRosterTables();
void DescribeTuningTables();
void DescribeSchema();

}  // namespace hc
