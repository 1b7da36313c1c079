// Timelines: a new one, or the one on the slide. The diagram is made anew with each change, so every call tells all of
// style, events, colours and emphasis.

import { call, callLater, on, parse, post } from "../common/page.js";
import { element, fillRow, mark, showProgress, tile } from "../common/parts.js";
import { attempt } from "./frame.js";
import { inserter } from "./inserting.js";
import { colorSwatches, colorTexts } from "./colors.js";

document.head.append(element("link", { rel: "stylesheet", href: "diagrams.css" }));

export const texts = {
    en: {
        ...colorTexts.en,
        insertTitle: "New timeline",
        title: "Timeline",
        style: "Style",
        events: "Events",
        emphasis: "Events that stand out",
        how: "How they stand out",
        preview: "Preview",
        insert: "Insert",
        fewer: "One event fewer",
        more: "One event more",
        nothing: "None",
        byLook: "By their look",
        hint: "A long timeline goes on over several slides.",
        building: "Drawing the preview…",
        inserting: "Inserting…",
        changing: "Changing the timeline…",
        changed: "Done. All your words are still there.",
        notChanged: "That didn't work. Your timeline is as it was.",
        notInserted: "The timeline couldn't be inserted. Your slides are as they were.",
        noPreview: "The preview couldn't be drawn.",
        offlineTitle: "The timelines can't be reached",
        styles: { line: "Line", alternating: "In turn", vertical: "From top to bottom", winding: "Winding road" },
    },
    zh: {
        ...colorTexts.zh,
        insertTitle: "新建时间轴",
        title: "时间轴",
        style: "样式",
        events: "事件",
        emphasis: "强调的事件",
        how: "强调方式",
        preview: "预览",
        insert: "插入",
        fewer: "减少一个事件",
        more: "增加一个事件",
        nothing: "无",
        byLook: "外观",
        hint: "较长的时间轴会延续到多张幻灯片。",
        building: "正在生成预览…",
        inserting: "正在插入…",
        changing: "正在更改时间轴…",
        changed: "已完成，文字均已保留。",
        notChanged: "更改未成功，时间轴保持原样。",
        notInserted: "无法插入时间轴，幻灯片保持原样。",
        noPreview: "无法生成预览。",
        offlineTitle: "无法获取时间轴",
        styles: { line: "直线", alternating: "交错", vertical: "纵向", winding: "蜿蜒" },
    },
};

const wish = { style: "", count: 5, emphasis: [], emphasisStyle: "1", color: "0" };
let range = [3, 16];
let offer = { styles: [], emphases: [] };
let schemes = [];
let screen = "16:9";
let request = 0; // the newest; older answers don't count

const styleOf = name => offer.styles.find(one => one.style === name) ?? offer.styles[0];

const argumentsFor = (style = wish.style) => ({
    templateInfo: styleOf(style).templateInfo,
    templateScreenType: screen === "4:3" ? 1 : 2,
    colorID: wish.color,
    emphasisIndex: wish.emphasis.join(","),
    emphasisStyle: wish.emphasis.length ? wish.emphasisStyle : "0",
    animationInfo: wish.emphasis.length
        ? (offer.emphases.find(one => one.emphasisStyle === wish.emphasisStyle)?.animationInfo ?? {}) : {},
});

async function fetchOffer() {
    const mine = ++request;
    const answer = await post("/beautify/scene/v1/timelines", { screen, count: wish.count });
    if (mine === request)
        offer = answer;
    return mine === request;
}

// A number with a button on each side.
function stepper(words, value, [least, most], choose) {
    const text = element("output", {}, String(value));
    const button = (sign, name, change) => {
        const made = element("button", { className: "sign", title: name }, sign);
        made.setAttribute("aria-label", name);
        made.dataset.change = change;
        made.onclick = () => {
            const next = Number(text.textContent) + change;
            if (next < least || next > most)
                return;
            text.textContent = next;
            refresh();
            choose(next);
        };
        return made;
    };
    const buttons = [button("−", words.fewer, -1), button("+", words.more, 1)];
    const refresh = () => buttons.forEach(one => {
        const next = Number(text.textContent) + Number(one.dataset.change);
        one.disabled = next < least || next > most;
    });
    refresh();
    return element("div", { className: "stepper" }, buttons[0], text, buttons[1]);
}

// The numbers of the events, each on or off.
function eventNumbers(changed) {
    const list = element("div", { className: "numbers" });
    for (let number = 1; number <= wish.count; ++number) {
        const button = element("button", {}, String(number));
        button.setAttribute("aria-pressed", String(wish.emphasis.includes(number)));
        button.onclick = () => {
            wish.emphasis = wish.emphasis.includes(number)
                ? wish.emphasis.filter(other => other !== number) : [...wish.emphasis, number].sort((a, b) => a - b);
            button.setAttribute("aria-pressed", String(wish.emphasis.includes(number)));
            changed();
        };
        list.append(button);
    }
    return list;
}

function styleTiles(frame, { choose, hover, leave }) {
    const list = element("div", { className: "tiles styles" });
    list.setAttribute("role", "listbox");
    for (const one of offer.styles) {
        const made = tile({ picture: one.thumbUrls[0], name: frame.words.styles[one.style] ?? one.style, className: "style" });
        made.dataset.style = one.style;
        made.onclick = () => {
            mark(list, made);
            choose(one.style);
        };
        if (hover)
            made.onpointerenter = () => hover(one.style);
        list.append(made);
    }
    if (leave)
        list.onpointerleave = () => leave();
    mark(list, [...list.children].find(made => made.dataset.style === wish.style));
    return list;
}

async function readDeck() {
    screen = (await call("getPreferTemplateScreenType")) === 1 ? "4:3" : "16:9";
    schemes = parse(await call("getTimeLineColorSchemeList")) ?? [];
}

// --- A new one ---

let showPreview = () => {};
on("onGetTimeLinePreviewThumb", answer => showPreview(answer));
on("timeLineProgress", step => {
    const bar = document.getElementById("progress");
    if (!bar.hidden)
        showProgress(bar, Number(step) * 20);
});

async function openInserting(frame) {
    const { words } = frame;
    await readDeck();
    await fetchOffer();
    wish.style = wish.style || offer.styles[0].style;

    const { preview, ask, showPictures } = inserter(frame, {
        askPreview: () => call("getTimeLinePreview", {
            ...argumentsFor(), width: 640, height: screen === "4:3" ? 480 : 360,
        }),
        insert: () => call("insertTimeLine", argumentsFor()),
    });
    showPreview = answer => showPictures(answer.list);

    const numbers = element("div");
    const styles = element("div");
    const draw = () => {
        numbers.replaceChildren(eventNumbers(ask));
        styles.replaceChildren(styleTiles(frame, { choose: style => {
            wish.style = style;
            ask();
        } }));
    };
    draw();
    const count = stepper(words, wish.count, range, async next => {
        wish.count = next;
        wish.emphasis = wish.emphasis.filter(number => number <= next);
        if (await attempt(fetchOffer)) {
            draw();
            ask();
        }
    });
    const colors = await colorSwatches(frame, { list: schemes, used: wish.color, choose: id => {
        wish.color = id;
        ask();
    } });
    frame.content.classList.add("wide");
    frame.content.replaceChildren(
        element("div", { className: "side" }, frame.section(words.events, count), frame.section(words.style, styles),
                frame.section(words.emphasis, numbers), frame.section(words.colors, colors)),
        frame.section(words.preview, preview));
    frame.ready();
    ask();
}

// --- The one on the slide ---

async function openEditing(frame) {
    const { words } = frame;
    await readDeck();
    const info = parse(await call("getCurrentTimeLineInfo")) ?? {};
    const [least, most] = ((await call("getMinMaxCount")) || "3,6").split(",").map(Number);
    range = [least, most];
    Object.assign(wish, {
        style: await call("getTimeLineType"),
        count: Number(info.count),
        color: info.color || "0",
        emphasis: (info.emphasis || "").split(",").filter(Boolean).map(Number),
        emphasisStyle: info.emphasisId || "1",
    });
    const own = parse(await call("getCurrentSlideColorScheme"));
    if (own?.data && schemes[0]?.list[0]?.id === "0")
        schemes[0].list[0].colors = own.data;
    await fetchOffer();

    const actions = { template: 1, color: 2, emphasis: 3 };
    let waiting = null; // the last change that was asked for meanwhile
    const change = async action => {
        if (frame.busy) {
            waiting = action;
            return;
        }
        frame.setBusy(true);
        frame.say(words.changing);
        const answer = await callLater("changeTimeLine", { ...argumentsFor(), action: actions[action] });
        frame.setBusy(false);
        if (waiting) {
            const next = waiting;
            waiting = null;
            return change(next);
        }
        const ok = answer.result === "ok";
        if (!ok)
            await open(frame);
        frame.say(ok ? words.changed : words.notChanged, !ok);
    };
    let timer = 0;
    const hover = style => {
        clearTimeout(timer);
        if (!frame.busy && style !== wish.style)
            timer = setTimeout(() => call("beginOpPreview", argumentsFor(style)), 250);
    };
    const leave = () => {
        clearTimeout(timer);
        call("endOpPreview");
    };

    const styles = element("div");
    const emphasis = element("div");
    const draw = () => {
        styles.replaceChildren(styleTiles(frame, { hover, leave, choose: style => {
            clearTimeout(timer);
            wish.style = style;
            change("template");
        } }));
        const language = document.documentElement.lang === "zh" ? "zh" : "en";
        const how = element("div", { className: "choices" });
        fillRow(how, offer.emphases.map(one => ({ value: one.emphasisStyle, text: one.names?.[language] ?? words.byLook })),
                wish.emphasisStyle, value => {
                    wish.emphasisStyle = value;
                    if (wish.emphasis.length)
                        change("emphasis");
                });
        emphasis.replaceChildren(eventNumbers(() => change("emphasis")), how);
    };
    draw();
    const count = stepper(words, wish.count, range, async next => {
        wish.count = next;
        wish.emphasis = wish.emphasis.filter(number => number <= next);
        if (await attempt(fetchOffer)) {
            draw();
            change("template");
        }
    });
    const colors = await colorSwatches(frame, { list: schemes, used: wish.color, choose: id => {
        wish.color = id;
        change("color");
    } });
    frame.showActions();
    frame.content.replaceChildren(frame.section(words.style, styles), frame.section(words.events, count),
                                  frame.section(words.emphasis, emphasis), frame.section(words.colors, colors));
    frame.ready();
}

export const open = frame => (frame.inserts ? openInserting(frame) : openEditing(frame));

// The slide has changed, perhaps by an undo.
export async function refresh(frame) {
    if (!frame.inserts && !frame.busy)
        await attempt(() => open(frame));
}
