// Diagrams of percentages: a new one, or the one on the slide, whose values follow the sliders at once.

import { call, callLater, on, post, show, showPicture } from "../common/page.js";
import { element, fillRow, mark, showProgress, tile } from "../common/parts.js";
import { attempt } from "./frame.js";
import { inserter, whenFinished } from "./inserting.js";
import { colorSwatches, colorTexts, liveColors } from "./colors.js";

document.head.append(element("link", { rel: "stylesheet", href: "diagrams.css" }));

export const texts = {
    en: {
        ...colorTexts.en,
        insertTitle: "New number diagram",
        title: "Number diagram",
        style: "Style",
        count: "Numbers",
        values: "Values",
        preview: "Preview",
        icons: "Icons",
        iconStyle: "Look of the figures",
        filled: "Filled",
        outlined: "Outlined",
        findIcon: "Find an icon",
        noIcons: "No icon has this name.",
        changeIcon: "Change the icon",
        value: number => `Number ${number}`,
        animation: "Animation",
        runUp: "Let the numbers run up",
        byClick: "One by one, with clicks",
        together: "All together",
        play: "Play",
        insert: "Insert",
        building: "Drawing the preview…",
        hint: "Set the values here or later; both do.",
        inserting: "Inserting…",
        changing: "Changing the diagram…",
        changed: "Done.",
        notChanged: "That didn't work. Your diagram is as it was.",
        notInserted: "The diagram couldn't be inserted. Your slides are as they were.",
        noPreview: "The preview couldn't be drawn.",
        offlineTitle: "The diagrams can't be reached",
        emptyTitle: "There is no number diagram on this slide any more",
        styles: { bars: "Bars", columns: "Columns", rings: "Rings", people: "Ten people", person: "One large figure" },
    },
    zh: {
        ...colorTexts.zh,
        insertTitle: "新建数字图示",
        title: "数字图示",
        style: "样式",
        count: "数字个数",
        values: "数值",
        preview: "预览",
        icons: "图标",
        iconStyle: "图形外观",
        filled: "填充",
        outlined: "轮廓",
        findIcon: "搜索图标",
        noIcons: "没有匹配的图标。",
        changeIcon: "更换图标",
        value: number => `数字 ${number}`,
        animation: "动画",
        runUp: "数字动态增长",
        byClick: "单击逐个播放",
        together: "同时播放",
        play: "播放",
        insert: "插入",
        building: "正在生成预览…",
        hint: "可现在设置数值，也可稍后再改。",
        inserting: "正在插入…",
        changing: "正在更改图示…",
        changed: "已完成。",
        notChanged: "更改未成功，图示保持原样。",
        notInserted: "无法插入图示，幻灯片保持原样。",
        noPreview: "无法生成预览。",
        offlineTitle: "无法获取图示",
        emptyTitle: "此幻灯片上已没有数字图示",
        styles: { bars: "条形", columns: "柱形", rings: "圆环", people: "十人图", person: "大图形" },
    },
};

const counts = [1, 2, 3, 4, 5, 6];
const clamped = value => Math.min(100, Math.max(0, Math.round(Number(value) * 10) / 10 || 0));

let screen = "16:9";
let styles = [];
let style = "";
let count = 3;
let dark = false; // the deck

async function fetchStyles() {
    const answer = await post("/beautify/scene/v1/numbers", { screen, count, dark });
    // The deck's brightness comes first.
    styles = answer.styles.filter((one, i, all) => all.findIndex(other => other.style === one.style) === i);
    style = style || styles[0].style;
    return styles;
}
const templateOf = name => styles.find(one => one.style === name).templateInfo;

async function isDark(slideIndex) {
    const data = await call("getSlideThumbnail", { slideIndex, width: 64, height: 48 });
    const picture = element("img", { src: `data:image/jpeg;base64,${data}` });
    await picture.decode();
    const canvas = element("canvas", { width: 1, height: 1 });
    const paper = canvas.getContext("2d");
    paper.drawImage(picture, 0, 0, 1, 1);
    const [red, green, blue] = paper.getImageData(0, 0, 1, 1).data;
    return 0.3 * red + 0.6 * green + 0.1 * blue < 110;
}

// By what most of its slides look like; a few tell.
async function isDeckDark() {
    const slides = Number(await call("getSlideCount"));
    const seen = Array.from({ length: Math.min(slides, 7) }, (_, i) => 1 + Math.floor((i * slides) / Math.min(slides, 7)));
    const dark = await Promise.all(seen.map(isDark));
    return dark.filter(Boolean).length * 2 > seen.length;
}

function styleTiles(words, choose) {
    const list = element("div", { className: "tiles styles" });
    list.setAttribute("role", "listbox");
    for (const one of styles) {
        const made = tile({ picture: one.thumbUrl, name: words.styles[one.style] ?? one.style, className: "style" });
        made.dataset.style = one.style;
        made.onclick = () => {
            mark(list, made);
            choose(one.style);
        };
        list.append(made);
    }
    mark(list, [...list.children].find(made => made.dataset.style === style));
    return list;
}

// A slider with its number. `move` while it is dragged, `done` with the value that stays.
function slider(name, number, { move, done, icon }) {
    const range = element("input", { type: "range", min: 0, max: 100, step: 0.5, value: number.value });
    const field = element("input", { type: "number", min: 0, max: 100, step: 0.5, value: number.value, className: "value" });
    range.setAttribute("aria-label", name);
    field.setAttribute("aria-label", name);
    range.oninput = () => {
        field.value = range.value;
        move?.(Number(range.value));
    };
    range.onchange = () => done(Number(range.value));
    field.onchange = () => {
        field.value = range.value = clamped(field.value || range.value);
        done(Number(field.value));
    };
    const row = element("div", { className: "slider" }, ...(icon ? [icon] : []), range, field);
    row.dataset.number = number.numid;
    return row;
}

const numbersIn = data => (data?.num ?? []).flatMap(item => item.numValues);

// --- A new one ---

let showPreview = () => {};
on("onGetPreviewThumb", answer => showPreview(answer));
on("onPreviewProgress", step => {
    const bar = document.getElementById("progress");
    if (!bar.hidden)
        showProgress(bar, Number(step) * 14);
});

async function openInserting(frame) {
    const { words } = frame;
    dark = await isDeckDark();
    await fetchStyles();
    const values = element("div");
    const tiles = element("div");
    let items = []; // as the template has them, with the values that were set here
    const { preview, ask, showPictures } = inserter(frame, {
        askPreview: () => call("getNumDiagramPreview", {
            templateInfo: templateOf(style), num: items, width: 640, height: screen === "4:3" ? 480 : 360,
        }),
        insert: () => call("insertNumDiagram", { templateInfo: templateOf(style), num: items }),
    });
    showPreview = answer => {
        showPictures(answer.list);
        items = answer.num;
        values.replaceChildren(...numbersIn(answer).map((number, i) => slider(words.value(i + 1), number, { done: value => {
            number.value = value;
            ask();
        } })));
    };
    const draw = () => tiles.replaceChildren(styleTiles(words, name => {
        style = name;
        ask();
    }));
    draw();
    const row = element("div", { className: "choices" });
    fillRow(row, counts.map(number => ({ value: number, text: number })), count, async number => {
        count = number;
        items = [];
        if (await attempt(fetchStyles)) {
            draw();
            ask();
        }
    });
    frame.content.classList.add("wide");
    frame.content.replaceChildren(
        element("div", { className: "side" }, frame.section(words.count, row), frame.section(words.style, tiles),
                frame.section(words.values, values)),
        frame.section(words.preview, preview));
    frame.ready();
    ask();
}

// --- The one on the slide ---

let data = null;
let isMoving = false;

// Only the newest place of a slider counts.
let next = null;
async function follow(numid, numValue) {
    next = { actionType: 0, numid, numValue };
    if (isMoving)
        return;
    isMoving = true;
    while (next) {
        const step = next;
        next = null;
        await call("beginOpPreview", step);
    }
    isMoving = false;
}

function iconButton(frame, number, showIcons) {
    if (!number.iconid)
        return null;
    const picture = element("img", { alt: "" });
    const button = element("button", { className: "icon", title: frame.words.changeIcon }, picture);
    button.setAttribute("aria-label", frame.words.changeIcon);
    post("/beautify/scene/v1/icons", { words: number.iconid.replaceAll("-", " ") })
        .then(icons => showPicture(picture, icons.find(icon => icon.id === number.iconid)?.thumb_small_url ?? ""))
        .catch(() => {});
    button.onclick = () => showIcons(number);
    return button;
}

// Icons to choose from for one number, with a field to search them.
function iconPicker(frame, number, done) {
    const { words } = frame;
    const list = element("div", { className: "icons" });
    const field = element("input", { type: "search", placeholder: words.findIcon });
    const find = async () => {
        const icons = await attempt(() => post("/beautify/scene/v1/icons", { words: field.value }));
        if (!icons)
            return;
        list.replaceChildren(...icons.map(icon => {
            const button = element("button", { className: "icon", title: icon.name });
            const picture = button.appendChild(element("img", { alt: icon.name }));
            showPicture(picture, icon.thumb_small_url);
            button.dataset.id = icon.id;
            button.onclick = () => done(icon.id);
            return button;
        }));
        if (!icons.length)
            list.append(words.noIcons);
    };
    field.oninput = find;
    find();
    return frame.section(words.icons, field, list);
}

async function openEditing(frame) {
    const { words } = frame;
    data = await call("getDiagramData", { now: true });
    const numbers = numbersIn(data);
    if (!numbers.length)
        return show("empty");
    count = numbers.length;
    style = "";
    await fetchStyles();
    style = styles.find(one => one.templateInfo.tdx === String(data.tdx))?.style ?? "";
    const { bDynamicNumAnimation: isAnimated, animationSeqType: start } = (await call("getDynamicNumAnimInfo")) ?? {};

    const run = async work => {
        if (frame.busy)
            return;
        frame.setBusy(true);
        frame.say(words.changing);
        const ok = await work();
        frame.setBusy(false);
        frame.say(ok ? words.changed : words.notChanged, !ok);
        await open(frame);
    };
    // What is shown in the end stays when it is confirmed. When the pointer leaves the page meanwhile, nothing is shown, and
    // the change is made without.
    const takeTemplate = templateInfo => run(async () => {
        const wish = { templateInfo, iconStyle: data.iconStyle, colorid: data.currentColorIndex || "" };
        const { result } = await callLater("beginOpPreview", { actionType: 1, ...wish });
        if (!result)
            await call("endOpPreview");
        const end = result || new Promise(whenFinished);
        await call("setItemCount", wish);
        return end;
    });

    const icons = element("div");
    const showIcons = number => icons.replaceChildren(iconPicker(frame, number, id => run(() => new Promise(resolve => {
        whenFinished(resolve);
        call("setNumIcon", { numid: number.numid, iconid: id, iconType: number.icontype, iconSize: "16*16", bItemIcon: false });
    }))));
    const values = element("div", {}, ...numbers.map((number, i) => slider(words.value(i + 1), number, {
        icon: iconButton(frame, number, showIcons),
        move: value => frame.busy || follow(number.numid, value),
        done: async value => {
            next = null;
            if (!frame.busy)
                await call("setNumValue", { numid: number.numid, numValue: value });
        },
    })));

    const row = element("div", { className: "choices" });
    fillRow(row, counts.map(number => ({ value: number, text: number })), count, async number => {
        count = number;
        if (await attempt(fetchStyles))
            takeTemplate(templateOf(style));
    });
    const colors = await colorSwatches(frame, { ...liveColors, used: String(data.currentColorIndex ?? "") });

    const look = element("div", { className: "choices" });
    if (data.iconStyle)
        fillRow(look, [{ value: 1, text: words.filled }, { value: 2, text: words.outlined }], Number(data.iconStyle),
                iconStyle => call("setIconStyle", { iconStyle }));

    const runUp = element("input", { type: "checkbox", checked: Boolean(isAnimated), id: "animated" });
    const order = element("div", { className: "choices" });
    const play = element("button", { onclick: () => call("previewDynamicNumAnim") }, words.play);
    const drawAnimation = () => (order.hidden = play.hidden = !runUp.checked);
    runUp.onchange = async () => {
        await call("setDynamicNumAnimFlag", { bDynamicNumAnimation: runUp.checked });
        runUp.checked = Boolean((await call("getDynamicNumAnimInfo"))?.bDynamicNumAnimation);
        drawAnimation();
        if (runUp.checked)
            call("previewDynamicNumAnim");
    };
    fillRow(order, [{ value: 1, text: words.byClick }, { value: 2, text: words.together }], start,
            animationSeqType => call("setDynamicNumAnimSeqType", { animationSeqType }));
    drawAnimation();

    const parts = [frame.section(words.values, values, icons), frame.section(words.count, row),
        frame.section(words.style, styleTiles(words, name => takeTemplate(templateOf(name)))), frame.section(words.colors, colors)];
    if (data.iconStyle)
        parts.push(frame.section(words.iconStyle, look));
    parts.push(frame.section(words.animation, element("label", {}, runUp, " ", words.runUp), order, play));
    frame.showActions();
    frame.content.replaceChildren(...parts);
    frame.ready();
}

export async function open(frame) {
    screen = (await call("getPreferTemplateScreenType")) === 1 ? "4:3" : "16:9";
    await (frame.inserts ? openInserting(frame) : openEditing(frame));
}

// The slide has changed, perhaps by an undo. The sliders keep the focus when only values have.
export async function refresh(frame) {
    if (frame.inserts || frame.busy || isMoving)
        return;
    const now = await call("getDiagramData", { now: true });
    const ids = one => numbersIn(one).map(number => number.numid + number.iconid).join();
    if (!data || ids(now) !== ids(data) || now.tdx !== data.tdx)
        return attempt(() => open(frame));
    data = now;
    for (const number of numbersIn(now))
        for (const field of document.querySelectorAll(`.slider[data-number="${number.numid}"] input`))
            if (field !== document.activeElement)
                field.value = number.value;
}
