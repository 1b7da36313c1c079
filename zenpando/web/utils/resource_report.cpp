#include "zenpando/web/utils/resource_report.h"

#include "zenpando/web/utils/telemetry.h"

void reportResourceApply(const QString& kind, ResourceApply result)
{
    EventArgs fields{{"res_type", kind},
                     {"res_id", QString()},
                     {"res_path", QString()},
                     {"app_id", "quarx_pc_zenpando"},
                     {"status", QString::number(int(result))}};
    postTelemetryEvent("pomra_common_res_apply", fields);
}
