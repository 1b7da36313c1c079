// Designs for the whole deck: those of the service, which bring a layout for each slide that one fits, and those that are
// installed on this computer.

import { lookName } from "../common/names.js";
import { call, log, on, post, show, start } from "../common/page.js";
import { addStates, element, mark, onEscape, showProgress, tile } from "../common/parts.js";

const texts = {
    en: {
        title: "Give the deck another design",
        installed: "On this computer",
        loading: "Fetching the designs…",
        emptyTitle: "There are no designs for slides of this shape",
        offlineTitle: "There are no designs at hand",
        choose: "Choose a design.",
        matching: "Looking for layouts for your slides…",
        layouts: (some, all) => `${some} of ${all} slides get a new layout, the others the design alone.`,
        allLayouts: all => (all === 1 ? "The slide gets a new layout." : `All ${all} slides get a new layout.`),
        noLayouts: "All slides keep their layout and get the design.",
        use: "Use design",
        working: "Your deck gets its design…",
        failed: "The design didn't arrive. Check your connection, then try again.",
        notChanged: "This didn't work. Your deck is as it was.",
    },
    zh: {
        title: "为演示文稿更换设计",
        installed: "本机设计",
        loading: "正在获取设计…",
        emptyTitle: "没有适合此幻灯片尺寸的设计",
        offlineTitle: "没有可用的设计",
        choose: "请选择一个设计。",
        matching: "正在为幻灯片匹配版式…",
        layouts: (some, all) => `${all} 页中有 ${some} 页会更换版式，其余只更换设计。`,
        allLayouts: all => `全部 ${all} 页都会更换版式。`,
        noLayouts: "所有幻灯片保留版式，只更换设计。",
        use: "使用此设计",
        working: "正在应用设计…",
        failed: "设计获取失败。请检查网络连接，然后重试。",
        notChanged: "操作未成功，演示文稿保持原样。",
    },
};

let words = texts.en;
let screen = 2;
let apply = null; // what the button does
let busy = false;
let choices = 0;

const heading = element("h1");
const list = element("main", { id: "designs", className: "content tiles", hidden: true });
const message = element("p", { id: "message" });
const progress = element("div", { className: "progress", hidden: true });
const use = element("button", { id: "use", className: "primary", disabled: true });
list.setAttribute("role", "listbox");
message.setAttribute("role", "status");
heading.dataset.text = "title";
use.dataset.text = "use";

function say(text, isProblem = false) {
    message.textContent = text;
    message.classList.toggle("problem", isProblem);
}

function setBusy(on) {
    busy = on;
    showProgress(progress, on ? undefined : null);
    list.setAttribute("aria-busy", String(on));
    use.disabled = on || !apply;
}

function choose(button, action) {
    apply = action;
    mark(list, button);
    use.disabled = !action;
}

async function chooseOnline(button, design) {
    if (busy)
        return;
    const mine = ++choices;
    choose(button, null);
    say(words.matching);
    try {
        const tempInfo = await call("getActivedDocumnentBeautifyInfo");
        const answer = await post("/proxy/easy/pandov3/match/tmpl", { appointTdxs: [design.tdx], splitType: 0, tempInfo });
        if (mine !== choices || busy)
            return;
        const match = answer.fetchResults[0];
        const fitting = match.slides.filter(slide => slide.sid !== "0").length;
        const all = match.slides.length;
        say(fitting === 0 ? words.noLayouts : fitting === all ? words.allLayouts(all) : words.layouts(fitting, all));
        choose(button, () => call("beautifyDocumentWithMatchTemplate", { templateScreenType: screen, templateInfo: match }));
    } catch (error) {
        log("error", error.message);
        if (mine === choices)
            say(words.failed, true);
    }
}

function onlineTile(design) {
    const button = tile({ picture: `${design.thumbUrl}/480x${screen === 1 ? 360 : 270}.jpg`, name: lookName(design.name) });
    button.addEventListener("click", () => chooseOnline(button, design));
    return button;
}

function installedTile(design) {
    const name = design.templatePath.replace(/^.*[\\/]/, "").replace(/\.potx$/i, "");
    const button = tile({ picture: `data:image/png;base64,${design.thumbPath}`, name, className: "installed" });
    button.addEventListener("click", () => {
        if (busy)
            return;
        ++choices;
        say("");
        choose(button, () => call("beautifyDocumentWithLocalTemplate", { templateScreenType: screen, templateInfo: design }));
    });
    return button;
}

async function load() {
    show("loading");
    say("");
    choose(null, null);
    screen = (await call("getPreferTemplateScreenType")) ?? 2;
    document.documentElement.style.setProperty("--height", screen === 1 ? "75%" : "56.25%");
    let online = [];
    let failed = false;
    try {
        online = (await post("/proxy/easy/pandov3/feature/stylembs", { screenType: screen })).slides;
    } catch (error) {
        log("error", error.message);
        failed = true;
    }
    const installed = (await call("getLocalDesignTemplateThumbnails", { templateScreenType: screen, page: 1, pageNum: 60 })) ?? [];
    const title = element("h2", {}, words.installed);
    list.replaceChildren(...online.map(onlineTile), ...(installed.length ? [title] : []), ...installed.map(installedTile));
    if (list.childElementCount) {
        say(words.choose);
        show("designs");
    } else {
        show(failed ? "offline" : "empty");
    }
}

function end(text) {
    if (!busy)
        return;
    setBusy(false);
    say(text, true);
}

function follow() {
    use.addEventListener("click", () => {
        if (busy || !apply)
            return;
        setBusy(true);
        say(words.working);
        apply();
    });
    on("updateDownloadPercent", answer => busy && showProgress(progress, answer.result));
    on("applyTemplateFinished", answer => (busy && answer.result ? call("closeWindow") : end(words.notChanged)));
    on("downloadTemplateFailed", () => end(words.failed));
    on("downloadFailedWithMessage", answer => answer.result !== "ok" && end(words.failed));
    onEscape(() => call("closeWindow"));
}

export async function open() {
    document.body.append(heading, list, element("footer", {}, progress, message, use));
    addStates(list, load);
    words = await start(texts);
    follow();
    call("webLoadFinish");
    call("showView");
    load();
}
