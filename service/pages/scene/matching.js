// For slides without a model: further slides that go with this one, those of its own set first.

import { lookName } from "../common/names.js";
import { call, callLater, on, post, show } from "../common/page.js";
import { element, showProgress, tile } from "../common/parts.js";

export const texts = {
    en: {
        title: "Slides that go with this one",
        current: "This slide",
        sameSet: "Of the same set",
        emptyTitle: "There are no slides to go with this one yet",
        offlineTitle: "The slides can't be reached",
        insert: "Insert",
        enlarge: "Enlarge",
        more: "More…",
        hint: "They come behind this one, in its colors.",
        inserting: "Inserting…",
        inserted: "Inserted.",
        notInserted: "The slides couldn't be inserted. Your slides are as they were.",
        kinds: { title: "Cover", contents: "Contents", sectionTitle: "Section", text: "Content", endPage: "End" },
    },
    zh: {
        title: "与此页搭配的幻灯片",
        current: "当前幻灯片",
        sameSet: "同一套",
        emptyTitle: "暂无可搭配的幻灯片",
        offlineTitle: "无法获取幻灯片",
        insert: "插入",
        enlarge: "放大",
        more: "更多…",
        hint: "将采用当前配色插入到此页之后。",
        inserting: "正在插入…",
        inserted: "已插入。",
        notInserted: "无法插入幻灯片，原有幻灯片保持不变。",
        kinds: { title: "封面", contents: "目录", sectionTitle: "章节", text: "正文", endPage: "封底" },
    },
};

const setsAtFirst = 3;

let chosen = [];
let screenType = 2;

on("updateDownloadPercent", answer => {
    const bar = document.getElementById("progress");
    if (!bar.hidden)
        showProgress(bar, answer.result);
});

const describe = (set, slide) => ({
    id: String(slide.sid),
    sid: String(slide.sid),
    tid: String(set.tid),
    mid: String(set.mid),
    cat: set.cat,
    tdx: String(set.tdx),
    sdx: slide.sdx,
    stp: slide.stp,
    file_type: slide.file_type,
});

// The service names the files in the order in which it is asked.
async function filesOf(slides) {
    const { fetchResults } = await post("/proxy/easy/pandov3/fetch/fileurls", { ids: slides.map(slide => Number(slide.sid)) });
    return slides.map(slide => fetchResults.find(file => file.id === Number(slide.sid)) ?? {});
}

async function insert(frame) {
    if (frame.busy || !chosen.length)
        return;
    frame.setBusy(true);
    frame.say(frame.words.inserting);
    let ok = false;
    try {
        ok = (await callLater("insertMultiOnlineSlideByUrl", {
            templateInfos: chosen,
            data: await filesOf(chosen),
            templateScreenType: screenType,
            showDownloadWindow: false,
        })) === 1;
    } catch {
        ok = false;
    }
    frame.setBusy(false);
    frame.say(ok ? frame.words.inserted : frame.words.notInserted, !ok);
    if (ok)
        await open(frame);
}

function slideTile(frame, set, slide, changed) {
    const info = describe(set, slide);
    const made = tile({ picture: slide.thumbUrl, name: frame.words.kinds[slide.stp] ?? lookName(set.name) });
    made.dataset.kind = slide.stp;
    made.onclick = () => {
        if (frame.busy)
            return;
        const isOn = made.getAttribute("aria-selected") !== "true";
        made.setAttribute("aria-selected", String(isOn));
        chosen = isOn ? [...chosen, info] : chosen.filter(other => other.sid !== info.sid);
        changed(isOn ? slide : null);
    };
    made.ondblclick = () => {
        if (!chosen.some(other => other.sid === info.sid))
            chosen.push(info);
        insert(frame);
    };
    return made;
}

// Of each kind and number of items the first: the set's whole variety is on the page for new slides.
function firstOfEach(slides) {
    const seen = new Set();
    return slides.filter(({ stp, items }) => !seen.has(`${stp} ${items}`) && seen.add(`${stp} ${items}`));
}

export async function open(frame) {
    chosen = [];
    const { words } = frame;
    const tags = await call("getCurrentSlideTags");
    const thumb = await call("getSlideThumb", { width: 280, height: 210 });
    screenType = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", screenType === 1 ? "75%" : "56.25%");
    const { slides: sets } = await post("/proxy/orvik/api/easy/pandov3/feature/stylembs", { screenType });
    const own = sets.filter(set => String(set.tdx) === tags?.OVO_VQ_TEMPLATE_INDEX && set.cat === tags?.OVO_VQ_TEMPLATE_CATEGORY);
    const order = [...own, ...sets.filter(set => !own.includes(set)).slice(0, setsAtFirst)];

    let shown = null; // the slide that "Enlarge" shows
    const [enlarge, take] = frame.showActions(
        { text: words.enlarge, run: () => call("showPreviewWindow", {
            url: new URL("#/preview", location.href).href, data: { picture: shown?.thumbUrl }, width: 900, height: 560 }) },
        { text: words.insert, run: () => insert(frame), primary: true });
    const changed = slide => {
        shown = slide ?? shown;
        frame.enable(enlarge, Boolean(shown));
        frame.enable(take, chosen.length > 0);
    };
    changed(null);

    const picture = element("img", { className: "current", alt: words.current });
    if (thumb?.is_ok)
        picture.src = `data:image/png;base64,${thumb.data}`;
    const parts = order.filter(set => set.sids?.length).map(set => {
        const list = element("div", { className: "tiles" }, ...firstOfEach(set.sids).map(slide => slideTile(frame, set, slide, changed)));
        list.setAttribute("role", "listbox");
        return frame.section(own.includes(set) ? words.sameSet : lookName(set.name), list);
    });
    const more = element("button", { onclick: async () => {
        await call("hideWindow");
        await call("navigateToNewSlide");
        frame.close();
    } }, words.more);
    frame.content.replaceChildren(frame.section(words.current, picture), ...parts, more);
    if (!parts.length)
        return show("empty");
    if (!document.getElementById("message").textContent)
        frame.say(words.hint);
    frame.ready();
}
