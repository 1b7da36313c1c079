// The application with the sample talk, at a slide of three points.
#pragma once

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/useredit.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/online/standin_test.h"

#include <QPainter>

inline const QString RecognitionPath = "/proxy/orvik/api/recognition/api/recognition/upinfo";
inline const QString MatchPath = "/proxy/orvik/api/easy/pandov3/match/features/v2";
inline const QString TopicPath = "/proxy/ai-quibo/text2vec";
inline const QString PicturesPath = "/proxy/ai-quibo/cr_sd/v2";

// Works on a copy of the sample in a temporary folder, so a test may edit the talk and leave the
// sample as it was; the folder goes with the fixture.
class TalkFixture : public HostFixture
{
protected:
    enum { PointsSlide = 4, PhotoSlide = 8, TableSlide = 10 };

    // The opening sits in openTalk because ASSERT_TRUE needs a function that returns void, which a
    // constructor isn't.
    TalkFixture() { openTalk("talk.pptx"); }

    void openTalk(const QString& name)
    {
        writeFile(m_copies.filePath(name), readFile(sampleTalk()));
        ASSERT_TRUE(openDocument(m_copies.filePath(name), window()));
        slide(PointsSlide).select();
    }

    // The result is dereferenced at once, so the number must be that of an existing slide.
    _Slide& slide(int number) const { return *presentation().slides().item(number); }
    QString title() const { return slide(PointsSlide).shapes().item(1)->textFrame().textRange().text(); }
    void typeTitle(const QString& text)
    {
        EXPECT_TRUE(editByUser(presentation(), "Typing", [&] {
            return slide(PointsSlide).shapes().item(1)->textFrame().textRange().setText(text);
        }));
    }

    void addLogo(int number)
    {
        QImage logo = plainImage(Qt::white, 200, 200);
        QPainter painter(&logo);
        painter.setBrush(Qt::red);
        painter.drawEllipse(40, 40, 120, 120);
        // Painting must end before the image is encoded. The circle is 120 wide and centred at
        // 100, 100.
        painter.end();
        slide(number).shapes().addPicture(pngOf(logo), 860, 20, 60, 60);
    }

private:
    QTemporaryDir m_copies;
};
