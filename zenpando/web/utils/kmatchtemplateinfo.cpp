#include "zenpando/web/utils/kmatchtemplateinfo.h"

bool readTemplateRecord(KMatchTemplateInfo& info, const QVariantMap& record, int screenType)
{
    if (record.isEmpty())
        return false;
    const auto value = [&](const char* key) { return record.value(QLatin1String(key)); };
    info.clear();
    info.screenType = static_cast<char>(screenType);
    info.score = value("score").toInt();
    info.category = value("cat").toString();
    info.tdx = value("tdx").toString();
    info.tid = value("tid").toString();
    info.mid = value("mid").toString();
    info.sdx = value("sdx").toInt();
    info.sid = value("sid").toString();
    info.stp = value("stp").toString();
    info.fileType = value("file_type").toInt();
    info.mobanType = value("moban_type").toString();
    return true;
}
