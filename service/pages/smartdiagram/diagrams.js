// Diagrams to choose from. The application fetches the chosen one and sets it on the slide; then the window closes.

import { call, log, on, post, show, start } from "../common/page.js";
import { addStates, fillRow, mark, onEscape, showProgress, tile } from "../common/parts.js";

const texts = {
    en: {
        question: "How many points do you want to show?",
        hint: "The diagram takes on the colors of your slide.",
        loading: "Fetching the diagrams…",
        emptyTitle: "There are no diagrams here yet",
        emptyHint: "Try another number of points.",
        offlineTitle: "The diagrams can't be reached",
        insert: "Insert",
        choose: "Choose a diagram.",
        fetching: "Fetching the diagram…",
        inserting: "Setting it on your slide…",
        failed: "The diagram didn't arrive. Check your connection, then try again.",
        notInserted: "The diagram couldn't be inserted. Your slide is as it was.",
        gone: "This diagram is no longer available. Please choose another one.",
        busy: "Too many requests at the moment. Please wait a little, then try again.",
        wait: seconds => `Too many requests at the moment. Please try again in ${seconds} s.`,
        daily: "You have reached today's limit. You can go on tomorrow.",
        monthly: "You have reached this month's limit.",
        styles: {
            orbit: "Orbit",
            stairs: "Stairs",
            cards: "Cards",
            arrows: "Arrows",
            timeline: "Timeline",
            cycle: "Cycle",
            pyramid: "Pyramid",
            rows: "Rows",
            honeycomb: "Honeycomb",
            bands: "Bands",
            numbered: "Columns",
            boxes: "Boxes",
        },
    },
    zh: {
        pageTitle: "智能图示",
        question: "您想展示几个要点？",
        hint: "图示会采用幻灯片的配色。",
        loading: "正在获取图示…",
        emptyTitle: "这里还没有图示",
        emptyHint: "请尝试其他数量的要点。",
        offlineTitle: "无法获取图示",
        insert: "插入",
        choose: "请选择一个图示。",
        fetching: "正在获取图示…",
        inserting: "正在插入幻灯片…",
        failed: "图示获取失败。请检查网络连接，然后重试。",
        notInserted: "无法插入图示，幻灯片保持原样。",
        gone: "此图示已下架，请选择其他图示。",
        busy: "当前请求过多，请稍后重试。",
        wait: seconds => `当前请求过多，请在 ${seconds} 秒后重试。`,
        daily: "今日次数已用完，请明天再来。",
        monthly: "本月次数已用完。",
        styles: {
            orbit: "环绕",
            stairs: "阶梯",
            cards: "卡片",
            arrows: "箭头",
            timeline: "时间轴",
            cycle: "循环",
            pyramid: "金字塔",
            rows: "横条",
            honeycomb: "蜂巢",
            bands: "色带",
            numbered: "编号栏",
            boxes: "方框",
        },
    },
};

const find = id => document.getElementById(id);
const list = find("diagrams");
const counts = find("counts");
const insert = find("insert");
const progress = find("progress");

let words = texts.en;
let diagrams = [];
let count = 3;
let chosen = null;
let busy = false;

function say(text, isProblem = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
}

function setBusy(on) {
    busy = on;
    showProgress(progress, on ? undefined : null);
    list.setAttribute("aria-busy", String(on));
    insert.disabled = on || !chosen;
    for (const button of counts.children)
        button.disabled = on;
}

function choose(diagram, button) {
    if (busy)
        return;
    chosen = diagram;
    mark(list, button);
    insert.disabled = !diagram;
    say(words.choose);
}

function tileOf(diagram) {
    const name = words.styles[diagram.style] ?? diagram.style;
    const button = tile({ picture: diagram.thumbUrl, name, className: "diagram" });
    button.addEventListener("click", () => choose(diagram, button));
    button.addEventListener("dblclick", apply);
    return button;
}

function showDiagrams() {
    list.replaceChildren(...diagrams.filter(diagram => diagram.items === count).map(tileOf));
    list.scrollTop = 0;
    choose(null);
    show(list.childElementCount ? "diagrams" : "empty");
}

function showCounts() {
    const offered = [...new Set(diagrams.map(diagram => diagram.items))].sort((a, b) => a - b);
    fillRow(counts, offered.map(number => ({ value: number, text: number })), count, number => {
        count = number;
        showDiagrams();
    });
}

async function load() {
    show("loading");
    say("");
    try {
        const narrow = (await call("getPreferTemplateScreenType")) === 1;
        document.documentElement.style.setProperty("--height", narrow ? "58%" : "43%");
        const answer = await post("/proxy/zqsuitmb/quibo/v1/diagram/list", { screen: narrow ? "4:3" : "16:9" });
        diagrams = answer.diagrams;
        showCounts();
        showDiagrams();
    } catch (error) {
        log("error", error.message);
        show("offline");
    }
}

function apply() {
    if (busy || !chosen)
        return;
    setBusy(true);
    say(words.fetching);
    call("insertOnlineDiagram", {
        templateInfo: chosen.templateInfo,
        infoCollect: { resource_id: chosen.templateInfo.id, file_type: chosen.templateInfo.file_type },
    });
}

function fail(text) {
    if (!busy)
        return;
    setBusy(false);
    say(text, true);
}

function reason({ msg, waitTime }) {
    if (msg === "daily times exceeded")
        return words.daily;
    if (msg === "monthly times exceeded")
        return words.monthly;
    if (msg === "no record")
        return words.gone;
    if (msg === "belimited")
        return waitTime > 0 ? words.wait(waitTime) : words.busy;
    return words.failed;
}

on("updateDownloadPercent", answer => showProgress(progress, answer.result));
on("beginApplyTemplate", () => {
    showProgress(progress, 100);
    say(words.inserting);
});
on("applyTemplateFinished", answer => {
    if (busy && answer.result)
        call("closeWindow");
    else
        fail(words.notInserted);
});
on("downloadTemplateFailed", () => fail(words.failed));
on("downloadFailedWithMessage", answer => {
    if (answer.result !== "ok")
        fail(reason(answer));
});

insert.addEventListener("click", apply);
find("cancel").addEventListener("click", () => {
    if (!busy) {
        call("closeWindow");
        return;
    }
    call("onCancelDownloadTemplate");
    setBusy(false);
    say(words.choose);
});
onEscape(() => find("cancel").click());

addStates(list, load);
start(texts).then(table => {
    words = table;
    call("webLoadFinish");
    call("showView");
    load();
});
