// The carousel on the slide: its pictures in the order of the show, how they play, and other templates.

import { call, callLater, on, show } from "/beautifypando/common/page.js";
import { element, fillRow, mark } from "/beautifypando/common/parts.js";
import { argumentsFor, carouselSections, carouselTexts, fileOf, showRoom } from "./carousels.js";

export const texts = {
    en: {
        ...carouselTexts.en,
        title: "Picture carousel",
        pictures: "Pictures",
        hint: "Drag a picture to its place, or move it with the arrow keys.",
        picture: number => `Picture ${number}`,
        add: "Add",
        full: "A carousel holds ten pictures.",
        replace: "Replace",
        remove: "Remove",
        playing: "How they play",
        click: "On click",
        automatic: "Automatic",
        pace: "Pace",
        fast: "Fast",
        slow: "Slow",
        rounds: "Rounds",
        others: "Other carousels",
        play: "Play",
        changing: "Changing the carousel…",
        changed: "Done.",
        notChanged: "That didn't work. Your carousel is as it was.",
        emptyTitle: "There is no carousel on this slide",
        emptyHint: "Insert, Flash Picture makes one of the slide's pictures.",
    },
    zh: {
        ...carouselTexts.zh,
        title: "图片轮播",
        pictures: "图片",
        hint: "拖动图片或用方向键调整顺序。",
        picture: number => `图片 ${number}`,
        add: "添加",
        full: "轮播最多包含十张图片。",
        replace: "替换",
        remove: "删除",
        playing: "播放方式",
        click: "单击时",
        automatic: "自动",
        pace: "速度",
        fast: "快",
        slow: "慢",
        rounds: "播放次数",
        others: "其他轮播样式",
        play: "播放",
        changing: "正在更改轮播…",
        changed: "已完成。",
        notChanged: "更改未成功，轮播保持原样。",
        emptyTitle: "此幻灯片上没有图片轮播",
        emptyHint: "可通过“插入”中的“图片轮播”用幻灯片上的图片制作。",
    },
};

const most = 10;
const size = { thumbWidth: 132, thumbHeight: 92 };

let parts = null; // what is drawn once for each slide and filled anew
let reading = 0;

async function change(frame, work) {
    if (frame.busy)
        return;
    frame.setBusy(true);
    frame.say(frame.words.changing);
    const ok = await work();
    frame.setBusy(false);
    frame.say(ok ? frame.words.changed : frame.words.notChanged, !ok);
    await read(frame);
}

const move = (frame, from, to) => change(frame, () => call("changeFlashPictures", { srcIndex: from, dstIndex: to }));
const bring = (frame, args = {}) => change(frame, async () => {
    const answer = await callLater("addFlashPicture", args);
    return answer.isOk;
});

// --- the pictures ---

let dragged = 0;

function pictureOf(frame, { pictureId, pictureIndex, pictrueContent }, count) {
    const { words } = frame;
    const picture = element("img", { src: pictrueContent, alt: words.picture(pictureIndex), draggable: false });
    const replace = element("button", { onclick: () => bring(frame, { pictureId }) }, words.replace);
    const remove = element("button", {
        disabled: count < 2,
        onclick: () => change(frame, () => call("deleteFlashPicture", { pictureId })),
    }, words.remove);
    const made = element("div", { className: "shot", tabIndex: 0, draggable: true }, picture,
        element("span", { className: "number" }, String(pictureIndex)), element("div", { className: "does" }, replace, remove));
    made.dataset.number = pictureIndex;
    made.setAttribute("role", "listitem");
    made.onkeydown = event => {
        const to = pictureIndex + ({ ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }[event.key] ?? 0);
        if (event.target !== made || to === pictureIndex || to < 1 || to > count)
            return;
        event.preventDefault();
        parts.focused = to;
        move(frame, pictureIndex, to);
    };
    made.ondragstart = () => (dragged = pictureIndex);
    made.ondragover = event => {
        event.preventDefault();
        made.classList.toggle("target", dragged !== pictureIndex);
    };
    made.ondragleave = () => made.classList.remove("target");
    made.ondrop = event => {
        event.preventDefault();
        made.classList.remove("target");
        if (dragged && dragged !== pictureIndex)
            move(frame, dragged, pictureIndex);
        dragged = 0;
    };
    return made;
}

function showPictures(frame, pictures) {
    const { words } = frame;
    const isFull = pictures.length >= most;
    const add = element("button", { className: "add", disabled: isFull, title: isFull ? words.full : "", onclick: () => bring(frame) },
        "＋", element("span", {}, words.add));
    add.id = "add";
    parts.pictures.replaceChildren(...pictures.map(picture => pictureOf(frame, picture, pictures.length)), add);
    if (parts.focused)
        parts.pictures.querySelector(`[data-number="${parts.focused}"]`)?.focus();
    parts.focused = 0;
}

// --- how they play ---

function slider(frame, id, title, ends, run) {
    const range = element("input", { type: "range", min: 1, max: most, id });
    const label = element("label", { htmlFor: id }, title);
    const value = element("output");
    range.oninput = () => (value.textContent = ends ? "" : range.value);
    range.onchange = () => change(frame, () => run(Number(range.value)));
    const row = element("div", { className: "slider" }, label, ...(ends ? [element("small", {}, ends[0]), range, element("small", {}, ends[1])] : [range, value]));
    return { row, set: number => {
        range.value = number;
        range.oninput();
    } };
}

async function draw(frame, slide, isCurrent) {
    const { words } = frame;
    const pictures = element("div", { className: "frames" });
    pictures.setAttribute("role", "list");
    const mode = element("div", { className: "choices" });
    fillRow(mode, [{ value: 1, text: words.click }, { value: 0, text: words.automatic }], 1,
        value => change(frame, async () => (await call("setFlashMode", { mode: value })).result === "ok"));
    const pace = slider(frame, "pace", words.pace, [words.fast, words.slow], async flashRate => {
        await call("setFlashRate", { flashRate });
        return (await call("getFlashRate")).flashRate === flashRate;
    });
    const rounds = slider(frame, "rounds", words.rounds, null,
        async repeat => (await call("setFlashTimes", { repeat })).result === "ok");
    const settings = element("details", { className: "part" }, element("summary", {}, words.playing), mode, pace.row, rounds.row);
    settings.open = (await call("getFlashConfig")).openStatus;
    settings.ontoggle = () => call("setFlashConfig", { status: settings.open });

    let timer = 0;
    const offer = (tile, record) => {
        const files = fileOf(record);
        tile.onmouseenter = () => {
            clearTimeout(timer);
            if (!frame.busy && !tile.disabled)
                timer = setTimeout(() => callLater("beginOpPreview", { ...argumentsFor(record), data: { data: files } }), 250);
        };
        tile.onmouseleave = () => {
            clearTimeout(timer);
            if (!frame.busy)
                call("endOpPreview");
        };
        tile.onclick = () => {
            clearTimeout(timer);
            if (frame.busy)
                return;
            for (const list of frame.content.querySelectorAll(".tiles"))
                mark(list, tile);
            take(frame, record, files);
        };
    };
    const sections = await carouselSections(frame, offer);
    if (!isCurrent())
        return;
    parts = { slide, pictures, mode, pace, rounds, sections, focused: 0 };
    frame.content.replaceChildren(
        frame.section(words.pictures, element("p", {}, words.hint), pictures), settings,
        element("h2", { className: "others" }, words.others), ...sections);
    const [play] = frame.showActions({ text: words.play, run: () => call("previewFlashPicture"), primary: true });
    play.id = "play";
}

let finished = () => {};
on("applyTemplateFinished", answer => finished(String(answer?.result ?? answer) === "true"));
on("downloadTemplateFailed", () => finished(false));
on("downloadFailedWithMessage", answer => answer?.result !== "ok" && finished(false));

const take = (frame, record, data) => change(frame, () => new Promise(resolve => {
    finished = resolve;
    call("applyOnlineFlashPicture", { needCloseWindow: true, ...argumentsFor(record), data });
}));

// --- the page ---

// Only the newest reading counts.
async function read(frame) {
    const mine = ++reading;
    const list = await call("getFlashPictureList", size);
    if (mine !== reading)
        return;
    if (!list) {
        parts = null; // their buttons go as well
        frame.showActions();
        show("empty");
        return;
    }
    const [{ switchMode }, { flashRate }, { repeatTimes }] = [await call("getFlashMode"), await call("getFlashRate"), await call("getFlashTimes")];
    if (mine !== reading)
        return;
    if (!parts?.pictures.isConnected || parts.slide !== list.slide) {
        show("loading"); // what stands there would change the new slide
        await draw(frame, list.slide, () => mine === reading);
    } else {
        await showRoom(parts.sections);
    }
    if (mine !== reading)
        return;
    showPictures(frame, list.pictures);
    mark(parts.mode, parts.mode.children[switchMode === 0 ? 1 : 0]);
    parts.pace.set(flashRate);
    parts.rounds.set(repeatTimes);
    parts.rounds.row.hidden = repeatTimes < 0;
    frame.ready();
}

let opened = null;
on("onFlashPictureDeleted", () => opened && refresh(opened));
// Another slide may be shown by now.
document.documentElement.addEventListener("pointerenter", () => opened && refresh(opened));

export async function open(frame) {
    opened = frame;
    parts = null;
    await read(frame);
}

export const refresh = frame => frame.busy ||
    read(frame).catch(error => show(error instanceof TypeError ? "offline" : "failed"));
