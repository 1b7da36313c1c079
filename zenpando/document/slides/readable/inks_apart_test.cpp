#include "zenpando/document/slides/readable/written_texts_test.h"

TEST(ReadableTexts, partsOfATitleStayAsFarApartAndAsClearAsTheyWere)
{
    constexpr QRgb white = 0xFFFFFFFF, hardlyBlue = 0xFFCCECFF, orange = 0xFFFB8C00, grey = 0xFF353535;
    const QString first = "Problem: ", second = "shopping takes long";
    for (const QRgb former : {hardlyBlue, orange}) {
        Deck made = deck().slide(LayoutTitleOnly);
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent5, Color::fromRgb(0xFF73869E));
        ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
        Shape& title = made.shape(1, 1);
        made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(grey)).lastShape().zOrder(Shape::ToBack);
        title.textFrame().textRange().setText(first + second);
        const auto part = [&](int start, int length) {
            return title.textFrame().textRange().characters(start + 1, length).font();
        };
        part(0, first.size()).setColor(Color::fromRgb(white));
        part(first.size(), second.size()).setColor(Color::fromRgb(former));
        const TextContrasts before(made.on(1));
        part(first.size(), second.size()).setColor(former == orange ? Color(Color::Accent5) : Color::fromRgb(white));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        const QRgb now = textRunsOf(title).back().fill.color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GT(drawing::contrast(now, grey), 0.9f * drawing::contrast(former, grey)) << former;
        if (former == hardlyBlue)
            EXPECT_EQ(now, white);
    }
}
