// Makes a carousel of the pictures on the slide.

import { call, on } from "/beautifypando/common/page.js";
import { mark } from "/beautifypando/common/parts.js";
import { argumentsFor, carouselSections, carouselTexts, fileOf } from "./carousels.js";

export const texts = {
    en: { ...carouselTexts.en, title: "Let your pictures take turns" },
    zh: { ...carouselTexts.zh, title: "让图片轮流展示" },
};

let shown = null; // the window, once it has drawn
let end = () => {};
on("updateDownloadPercent", answer => shown?.busy && shown.setBusy(true, Number(answer?.result ?? answer)));
on("applyTemplateFinished", answer => end(String(answer?.result ?? answer) === "true" ? "" : "notMade"));
on("downloadTemplateFailed", () => end("notFetched"));
on("downloadFailedWithMessage", answer => answer?.result !== "ok" && end("notFetched"));

export async function open(frame) {
    const make = (tile, record) => {
        if (frame.busy)
            return;
        for (const list of frame.content.querySelectorAll(".tiles"))
            mark(list, tile);
        frame.setBusy(true);
        frame.say(frame.words.making);
        call("applyOnlineFlashPicture", { needCloseWindow: true, ...argumentsFor(record), data: fileOf(record) });
    };
    end = problem => {
        frame.setBusy(false);
        frame.say(frame.words[problem] ?? "", true);
    };
    const sections = await carouselSections(frame, (tile, record) => (tile.onclick = () => make(tile, record)));
    frame.content.replaceChildren(...sections);
    frame.ready();
    shown = frame;
}

// Each time the slide may be another one. Once a carousel is made, the page is closed and hears no more of it.
on("notifyDisplay", () => {
    if (!shown)
        return;
    end("");
    open(shown);
});
