// New slides cost little more than to open their files and to copy them, however long the deck is.
#include "zenpando/beautify/info/kbeautifyoperations.h"

#include "bench/bench.h"
#include "host/document/application.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QDir>

using namespace bench;

namespace
{

// Brings the sample talk to exactly the wanted length. Only one of the two loops does anything:
// the first lengthens a deck that is too short, the second cuts a longer one from its end.
Deck talkOf(int slides)
{
    Deck made = deckFrom(readFile(sampleTalk()));
    for (int i = 0; made.slides().count() < slides; ++i)
        made.on(4 + i % 10).duplicate();
    while (made.slides().count() > slides)
        made.slides().item(made.slides().count())->remove();
    return made;
}

// Times one step and then takes it back, so every round starts from the same deck. The result of
// insert is kept aside and checked after the clock has stopped; a failure ends the program, as its
// time would mean nothing.
double undoing(const Deck& deck, const std::function<HRESULT()>& insert)
{
    HRESULT code = S_OK;
    const double time = milliseconds([&] {
        deck.tool().begin();
        code = insert();
    });
    if (failed(code))
        qFatal("a slide was not inserted");
    deck.tool().cancel();
    return time;
}

const Topic topic("new-slides", [] {
    const QDir folder(testApplication().applicationDirPath() + "/service-data");
    QStringList files;
    // QDir sorts by name, so each run takes the same files. inserting(talk, 40) reads files[0] to
    // files[39], so the folder must hold at least 40 that match.
    for (const QString& name : folder.entryList({"harbour-text*-16x9-*.pptx"}).mid(0, 40))
        files += folder.filePath(name);

    const auto inserting = [&](const Deck& deck, int count) {
        return undoing(deck, [&] {
            HRESULT code = S_OK;
            // Stops at the first failure, and the code travels through undoing, which ends the
            // run.
            for (int i = 0; i < count && succeeded(code); ++i) {
                NewSlidesChoice choice;
                choice.path = files[i];
                choice.category = "custom";
                choice.matchesDestination = true;
                // The position moves on by one with each file, from 4 to 43 for 40 files, so the
                // slides keep the order of the files.
                code = KBeautifyOperations::instance().insertSlidesFromFile(deck.presentation(), 4 + i, choice, nullptr);
            }
            return code;
        });
    };
    const Deck talk = talkOf(14);
    print("inserting 40 slides, against opening their files and copying them",
          compare(
              5, [&] { return inserting(talk, 40); },
              [&] {
                  return undoing(talk, [&] {
                      HRESULT code = S_OK;
                      // The same files go to the same positions in the same deck, each opened for
                      // one turn of the loop, so only the work beyond open and copy differs.
                      for (int i = 0; i < files.size() && succeeded(code); ++i) {
                          const OpenFreePresentationFileHelper file(files[i]);
                          code = file.GetPresentation()->slides().range().copyTo(talk.presentation(), 4 + i, nullptr,
                                                                                 SlideRange::TargetLook);
                      }
                      return code;
                  });
              }),
          2);
    // Four times the files: a steady cost for each gives about 4, and more means that later slides
    // cost more than earlier ones.
    print("the same, against inserting 10",
          compare(5, [&] { return inserting(talk, 40); }, [&] { return inserting(talk, 10); }), 5);
    const Deck few = talkOf(10);
    const Deck many = talkOf(300);
    // Both insert files[0], so only the length of the deck differs.
    print("one slide into a deck of 300, against one into a deck of 10",
          compare(15, [&] { return inserting(many, 1); }, [&] { return inserting(few, 1); }), 1.5);
});

} // namespace
