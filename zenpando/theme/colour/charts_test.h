// Charts written for a test.
#pragma once

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/scheme.h"
#include "host/package/journal.h"
#include "host/package/package.h"

// The kind, such as "chart" or "themeOverride", is appended directly to this prefix, so the
// trailing slash has to stay.
inline const QString relationships = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";

inline QString solid(const QString& hex)
{
    return "<a:solidFill><a:srgbClr val='" + hex + "'/></a:solidFill>";
}

inline const QString blackText =
    "<c:txPr><a:bodyPr/><a:lstStyle/><a:p><a:pPr><a:defRPr>" + solid("000000") + "</a:defRPr></a:pPr></a:p></c:txPr>";
// Copies blackText while it is initialised, so it has to stay below it.
inline const QString labels = "<c:dLbls>" + blackText +
                              "<c:dLblPos val='ctr'/><c:showLegendKey val='0'/><c:showVal val='1'/>"
                              "<c:showCatName val='0'/><c:showSerName val='0'/><c:showPercent val='0'/></c:dLbls>";
// Doubles as a marker: addChart looks for exactly this text in the plot and adds the two axes with
// these ids only when it is there.
inline const QString axisIds = "<c:axId val='1'/><c:axId val='2'/>";

inline QString series(int index, const QString& look = {})
{
    // Values rise by one per point and by two per series: series 0 holds 3, 4, 5 and series 1
    // holds 5, 6, 7.
    QString points = "<c:ptCount val='3'/>";
    for (int i = 0; i < 3; ++i)
        points += QString("<c:pt idx='%1'><c:v>%2</c:v></c:pt>").arg(i).arg(3 + i + 2 * index);
    // One arg() call fills all three places in a single pass, so a percent sign with a digit
    // inside look is not taken for another place.
    return QString("<c:ser><c:idx val='%1'/><c:order val='%1'/><c:tx><c:v>Series %1</c:v></c:tx>%2"
                   "<c:val><c:numLit>%3</c:numLit></c:val></c:ser>")
        .arg(QString::number(index), look, points);
}

inline QString filled(const QString& hex)
{
    return "<c:spPr>" + solid(hex) + "</c:spPr>";
}

inline Shape& addChart(_Slide& slide, const QString& plot, bool hasOwnTheme = false)
{
    const QString axes = "<c:catAx><c:axId val='1'/><c:scaling/><c:axPos val='b'/>" + blackText +
                         "<c:crossAx val='2'/></c:catAx><c:valAx><c:axId val='2'/><c:scaling/><c:axPos val='l'/>"
                         "<c:majorGridlines/><c:crossAx val='1'/></c:valAx>";
    // A plot without axisIds, such as a pie, gets no axes; axes that no plot refers to would be
    // left over.
    const QString space = "<c:chartSpace xmlns:c='http://schemas.openxmlformats.org/drawingml/2006/chart' "
                          "xmlns:a='http://schemas.openxmlformats.org/drawingml/2006/main'><c:chart><c:plotArea>" +
                          plot + (plot.contains(axisIds) ? axes : "") + "</c:plotArea><c:legend><c:overlay val='0'/>" +
                          "</c:legend></c:chart>" + blackText + "</c:chartSpace>";
    package::Journal& journal = slide.journal();
    const package::Package& package = slide.presentation().package();
    package::Part& part =
        journal.addPart(package.freeName("/ppt/charts/chart%1.xml"),
                        "application/vnd.openxmlformats-officedocument.drawingml.chart+xml", space.toStdString());
    // The override starts as an empty root and gets the standard colour scheme written into it. It
    // is related to the chart part, not to the slide, so it holds for this chart alone.
    if (hasOwnTheme) {
        package::Part& theme = journal.addPart(package.freeName("/ppt/theme/themeOverride%1.xml"),
                                               "application/vnd.openxmlformats-officedocument.themeOverride+xml",
                                               std::string_view("<a:themeOverride/>"));
        drawing::ThemeColorScheme::standard().writeTo(journal, theme.root());
        journal.addRelationship(part, relationships + "themeOverride", theme);
    }
    // The id is 90 plus the shapes already there: 90 on an empty slide, then 91. Offset and size
    // are in EMU, 12700 to a point, so the width of 9000000 is about 709 points. The chart part
    // has to exist by now, because r:id takes the id of its relationship.
    const QString frame =
        QString("<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id='%1' name='Chart'/><p:cNvGraphicFramePr/><p:nvPr/>"
                "</p:nvGraphicFramePr><p:xfrm><a:off x='600000' y='600000'/><a:ext cx='9000000' cy='5000000'/></p:xfrm>"
                "<a:graphic><a:graphicData uri='http://schemas.openxmlformats.org/drawingml/2006/chart'>"
                "<c:chart r:id='%2'/></a:graphicData></a:graphic></p:graphicFrame>")
            .arg(90 + slide.shapes().count())
            .arg(journal.addRelationship(*slide.part(), relationships + "chart", part));
    journal.insertXml(slide.shapeTree(), frame.toStdString());
    // Shapes are counted from 1, so the item at count() is the frame just inserted.
    return *slide.shapes().item(slide.shapes().count());
}
