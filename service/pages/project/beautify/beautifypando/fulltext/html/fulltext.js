// The whole deck in other looks, arrangements, colours and fonts. The service makes a preview of each choice from the
// uploaded deck; the document changes only with "Apply", and only where slides are ticked.

import { call, on, post, show, showPicture, start } from "/beautifypando/common/page.js";
import { addStates, element, fillRow, mark, onEscape, showProgress, tile } from "/beautifypando/common/parts.js";

const texts = {
    en: {
        skin: "Skin",
        layout: "Layout",
        color: "Colors",
        font: "Fonts",
        all: "All slides",
        back: "Back to all slides",
        apply: "Apply",
        feedback: "Feedback",
        loading: "Looking at your slides…",
        skinHint: "A new look for every slide. Your words and pictures stay.",
        layoutHint: "New arrangements for your texts and pictures, in the look that you have.",
        colorHint: "All slides take these colors.",
        fontHint: "All slides take these fonts.",
        scenes: { "": "All", business: "Business", education: "Education", technology: "Technology", health: "Health" },
        layouts: { mixed: "Varied", cards: "Cards", lines: "Lines", columns: "Columns" },
        kinds: { title: "Cover", contents: "Contents", sectionTitle: "Section", text: "Text", endPage: "End" },
        star: "Bookmark",
        pages: "Pages",
        pagesHint: "Choose pages to add at the end of your presentation.",
        looks: "Back to the looks",
        ownFonts: "Your own fonts",
        headings: "Headings",
        body: "Texts",
        unchanged: "as it is",
        moreSkin: "More themes…",
        moreLayout: "Ideas for one slide…",
        moreColor: "More colors…",
        moreFont: "More themes…",
        choose: "Choose something on the left. You see all your slides before anything changes.",
        working: "Making a preview…",
        ready: count => (count === 1 ? "1 slide will change." : `${count} slides will change.`),
        adding: count => (count === 1 ? "1 page will be added." : `${count} pages will be added.`),
        nothing: "Nothing would change.",
        stays: "stays as it is",
        noPreview: "The preview couldn't be made. Your slides are as they were.",
        offline: "The service can't be reached. Check your connection, then try again.",
        fetching: "Fetching the new slides…",
        inserting: "Changing your slides…",
        done: "Your slides have changed. One undo brings them back.",
        notArrived: "The new slides didn't arrive. Your slides are as they were.",
        notApplied: "The slides couldn't be changed. They are as they were.",
        stopped: "Stopped. Your slides are as they were.",
        noSlides: "There are no slides yet. Add pages of a look, and start with them.",
        slide: number => `Slide ${number}`,
        plansHint: "Other plans for this slide",
    },
    zh: {
        skin: "皮肤",
        layout: "排版",
        color: "配色",
        font: "字体",
        all: "全部幻灯片",
        back: "返回全部幻灯片",
        apply: "应用",
        feedback: "反馈",
        loading: "正在分析幻灯片…",
        skinHint: "为每一页换上新外观，文字和图片保持不变。",
        layoutHint: "保持现有外观，重新编排文字和图片。",
        colorHint: "所有幻灯片将使用此配色。",
        fontHint: "所有幻灯片将使用此字体。",
        scenes: { "": "全部", business: "商务", education: "教育", technology: "科技", health: "健康" },
        layouts: { mixed: "多样", cards: "卡片", lines: "横条", columns: "分栏" },
        kinds: { title: "封面", contents: "目录", sectionTitle: "章节", text: "正文", endPage: "结尾" },
        star: "收藏",
        pages: "页面",
        pagesHint: "选择要添加到演示文稿末尾的页面。",
        looks: "返回皮肤列表",
        ownFonts: "自定义字体",
        headings: "标题",
        body: "正文",
        unchanged: "保持不变",
        moreSkin: "更多主题…",
        moreLayout: "单页设计灵感…",
        moreColor: "更多配色…",
        moreFont: "更多主题…",
        choose: "请在左侧选择。应用之前，您可以预览所有幻灯片。",
        working: "正在生成预览…",
        ready: count => `将更改 ${count} 张幻灯片。`,
        adding: count => `将添加 ${count} 页。`,
        nothing: "没有需要更改的内容。",
        stays: "保持原样",
        noPreview: "无法生成预览，幻灯片保持原样。",
        offline: "无法连接服务。请检查网络连接，然后重试。",
        fetching: "正在获取新幻灯片…",
        inserting: "正在更改幻灯片…",
        done: "幻灯片已更改，撤消一次即可恢复。",
        notArrived: "新幻灯片获取失败，幻灯片保持原样。",
        notApplied: "无法更改幻灯片，幻灯片保持原样。",
        stopped: "已停止，幻灯片保持原样。",
        noSlides: "还没有幻灯片。请先添加皮肤中的页面。",
        slide: number => `第 ${number} 页`,
        plansHint: "此页的其他方案",
    },
};

const services = "/proxy/orvik/api/easy/pandov3/multi/deck/";
const tabNames = ["skin", "layout", "color", "font"];
const find = id => document.getElementById(id);
const bookmarks = new Set(JSON.parse(localStorage.getItem("looks") ?? "[]"));

let words = texts.en;
let objectKey = "";
let documentId = "";
let presentLook = 0; // the number of its template
let offers = null; // slides, looks, colors, fonts
let tab = tabNames.find(name => location.hash.endsWith(`/${name}`)) ?? "skin";
let scene = "";
let chosen = { skin: "", layout: "", color: null, font: null };
let used = new Set(); // tabs of which something was applied or shown
const plans = new Map(); // designs of single slides, by their index
const added = new Map(); // pages to add, by their id
let preview = null; // of the latest choices
let question = 0; // late answers belong to an earlier one
let unticked = new Set();
let single = null; // index of the slide that is shown alone
let applying = false;

function say(text, isProblem = false, canRetry = false) {
    find("message").textContent = text;
    find("message").classList.toggle("problem", isProblem);
    find("retry").hidden = !canRetry;
}

const isChanged = index => preview?.slides.has(index) ?? false;
const changes = () => offers.slides.map((_, index) => index).filter(index => isChanged(index) && !unticked.has(index));
const hasChoice = () => Boolean(chosen.skin || chosen.layout || chosen.color || chosen.font || plans.size);

// -- the preview ----------------------------------------------------------------------------------------------------

function sayState() {
    const count = changes().length;
    const parts = [];
    if (count)
        parts.push(words.ready(count));
    if (added.size)
        parts.push(words.adding(added.size));
    say(parts.join(" ") || (!offers.slides.length ? words.noSlides : preview ? words.nothing : words.choose));
    find("apply").disabled = applying || (!count && !added.size);
}

function pictureOf(index) {
    return preview?.slides.get(index)?.picture ?? offers.slides[index].picture;
}

function showSlides() {
    const slides = find("slides").children;
    offers.slides.forEach((_, index) => {
        const [tick, number] = slides[index].querySelector("label").children;
        const image = slides[index].querySelector("img");
        if (image.src !== pictureOf(index))
            image.src = pictureOf(index);
        tick.checked = isChanged(index) && !unticked.has(index);
        tick.disabled = !isChanged(index) || applying;
        slides[index].classList.toggle("off", Boolean(preview) && !tick.checked);
        number.textContent = preview && !isChanged(index) ? `${index + 1} · ${words.stays}` : index + 1;
    });
    const ticked = changes().length;
    find("all").checked = ticked > 0 && ticked === preview?.slides.size;
    find("all").disabled = !preview?.slides.size || applying;
    if (single !== null)
        find("large").src = pictureOf(single);
    sayState();
}

function setWaiting(isWaiting) {
    showProgress(find("progress"), isWaiting ? undefined : null);
    find("slides").setAttribute("aria-busy", String(isWaiting));
    find("single").setAttribute("aria-busy", String(isWaiting));
    if (isWaiting)
        find("apply").disabled = true;
}

async function makePreview() {
    const mine = ++question;
    if (!hasChoice() || !offers.slides.length) {
        preview = null;
        setWaiting(false);
        showSlides();
        return;
    }
    setWaiting(true);
    say(words.working);
    try {
        const answer = await post(`${services}apply`, {
            objectKey,
            skin: chosen.skin,
            layout: chosen.layout,
            color: chosen.color?.colors ?? [],
            font: chosen.font?.fonts ?? [],
            slides: [...plans].map(([index, sid]) => ({ index, sid })),
        });
        if (mine !== question)
            return;
        preview = { url: answer.url, slides: new Map(answer.slides.map(slide => [slide.index, slide])) };
        setWaiting(false);
        showSlides();
    } catch (error) {
        if (mine !== question)
            return;
        preview = null;
        setWaiting(false);
        showSlides();
        say(error instanceof TypeError ? words.offline : words.noPreview, true, true);
    }
}

function choose(kind, value) {
    chosen[kind] = value;
    if (kind === "skin" || kind === "layout")
        plans.clear(); // they were of the former look
    if (value)
        used.add(kind);
    makePreview();
}

// -- the choices ------------------------------------------------------------------------------------------------------

// Choosing once more takes the choice back.
function choosable(button, list, kind, value, isSame) {
    button.addEventListener("click", () => {
        if (applying)
            return;
        const isOff = isSame(chosen[kind]);
        mark(list, isOff ? null : button);
        choose(kind, isOff ? (typeof value === "string" ? "" : null) : value);
    });
    if (isSame(chosen[kind]))
        button.setAttribute("aria-selected", "true");
    return button;
}

function listOf(className = "") {
    const list = element("div", { className: `tiles ${className}` });
    list.setAttribute("role", "listbox");
    return list;
}

function panel(hint, ...parts) {
    return element("div", { className: "panel" }, element("p", { className: "hint" }, hint), ...parts);
}

function lookTile(look, list) {
    const covers = look.pages.filter(page => page.type === "title");
    const cover = covers.find(page => page.arrangement === look.name.toLowerCase()) ?? covers[0];
    const button = tile({ picture: cover?.thumbUrl, name: look.name });
    button.addEventListener("click", () => {
        if (applying)
            return;
        const isOff = chosen.skin === look.name;
        for (const other of list.querySelectorAll(".tile"))
            other.setAttribute("aria-selected", other === button && !isOff);
        choose("skin", isOff ? "" : look.name);
    });
    button.setAttribute("aria-selected", chosen.skin === look.name);
    const star = element("button", { className: "corner star", title: words.star }, bookmarks.has(look.name) ? "★" : "☆");
    star.setAttribute("aria-label", `${words.star}: ${look.name}`);
    star.setAttribute("aria-pressed", bookmarks.has(look.name));
    star.addEventListener("click", () => {
        if (!bookmarks.delete(look.name))
            bookmarks.add(look.name);
        localStorage.setItem("looks", JSON.stringify([...bookmarks]));
        showPanel();
    });
    const pages = element("button", { className: "corner pages" }, words.pages);
    pages.addEventListener("click", () => showPages(look));
    return element("div", { className: "look" }, button, star, pages);
}

function skinPanel() {
    const list = listOf();
    const fits = look => look.tdx !== presentLook && (!scene || look.scenes.includes(scene));
    const order = [...offers.looks].filter(fits).sort((a, b) => bookmarks.has(b.name) - bookmarks.has(a.name));
    list.append(...order.map(look => lookTile(look, list)));
    const filter = element("div", { className: "choices" });
    fillRow(filter, Object.entries(words.scenes).map(([value, text]) => ({ value, text })), scene, value => {
        scene = value;
        showPanel();
    });
    return panel(words.skinHint, filter, list);
}

function showPages(look) {
    const list = listOf("pages");
    list.append(...look.pages.map(page => {
        const button = tile({ picture: page.thumbUrl, name: words.kinds[page.type] });
        button.setAttribute("aria-selected", added.has(page.id));
        button.addEventListener("click", () => {
            if (applying)
                return;
            if (!added.delete(page.id))
                added.set(page.id, page);
            button.setAttribute("aria-selected", added.has(page.id));
            sayState();
        });
        return button;
    }));
    const back = element("button", { className: "link" }, `‹ ${words.looks}`);
    back.addEventListener("click", showPanel);
    find("panels").replaceChildren(panel(words.pagesHint, back, list));
}

function layoutPanel() {
    const list = listOf();
    list.append(...offers.layouts.map(layout =>
        choosable(tile({ picture: layout.thumbUrl, name: words.layouts[layout.name] }), list, "layout", layout.name,
                  present => present === layout.name)));
    return panel(words.layoutHint, list);
}

const nameOf = record => record.names[document.documentElement.lang] ?? record.names.en;

function colorPanel() {
    const list = listOf();
    list.append(...offers.colors.map(scheme => {
        const button = tile({ name: nameOf(scheme) });
        const colors = [1, 4, 5, 6, 7, 8, 9].map(entry => {
            const swatch = element("i");
            swatch.style.background = `#${scheme.colors[entry]}`;
            return swatch;
        });
        button.querySelector(".picture").replaceWith(element("div", { className: "swatches" }, ...colors));
        return choosable(button, list, "color", scheme, present => present?.id === scheme.id);
    }));
    return panel(words.colorHint, list);
}

function ownFonts() {
    const box = element("div", { className: "own" }, element("strong", {}, words.ownFonts));
    const selects = ["headings", "body"].map(key => {
        const select = element("select", {}, element("option", { value: "" }, `${words[key]}: ${words.unchanged}`));
        select.setAttribute("aria-label", words[key]);
        box.append(select);
        return select;
    });
    const present = chosen.font?.id === "own" ? [chosen.font.fonts[2], chosen.font.fonts[3]] : ["", ""];
    call("getEnumSystemFonts").then(answer => {
        selects.forEach((select, use) => {
            select.append(...(answer?.fontLatins ?? []).map(name => element("option", { value: name }, name)));
            select.value = present[use];
        });
    });
    for (const select of selects)
        select.addEventListener("change", () => {
            const [heading, body] = selects.map(one => one.value);
            const fonts = [heading, body, heading, body]; // each face shows the characters that it has
            choose("font", heading || body ? { id: "own", fonts } : null);
        });
    return box;
}

function fontPanel() {
    const list = listOf();
    list.append(...offers.fonts.map(pair =>
        choosable(tile({ picture: pair.card, name: nameOf(pair) }), list, "font", pair,
                  present => present?.id === pair.id)));
    return panel(words.fontHint, ownFonts(), list);
}

const panels = { skin: skinPanel, layout: layoutPanel, color: colorPanel, font: fontPanel };

function showPanel() {
    find("panels").replaceChildren(panels[tab]());
    find("more").textContent = words[`more${tab[0].toUpperCase()}${tab.slice(1)}`];
}

// -- one slide --------------------------------------------------------------------------------------------------------

async function showSingle(index) {
    single = index;
    find("slides").hidden = index !== null;
    find("single").hidden = index === null;
    find("back").hidden = index === null;
    find("all").parentElement.hidden = index !== null;
    if (index === null)
        return;
    find("large").src = pictureOf(index);
    find("large").alt = words.slide(index + 1);
    const list = find("plans");
    list.replaceChildren();
    try {
        const { designs } = await post(`${services}options`, { objectKey, slide: index, skin: chosen.skin });
        if (single !== index)
            return;
        list.append(...designs.map(design => {
            const button = tile({ picture: design.thumbUrl });
            button.title = words.plansHint;
            button.addEventListener("click", () => {
                if (applying)
                    return;
                const isOff = plans.get(index) === design.sid;
                isOff ? plans.delete(index) : plans.set(index, design.sid);
                mark(list, isOff ? null : button);
                unticked.delete(index);
                used.add("single");
                makePreview();
            });
            button.setAttribute("aria-selected", plans.get(index) === design.sid);
            return button;
        }));
    } catch {
        say(words.offline, true);
    }
}

function slideTile(slide, index) {
    const button = element("button", { className: "tile", title: words.slide(index + 1) },
                           element("div", { className: "picture" }, element("img", { alt: words.slide(index + 1) })));
    showPicture(button.querySelector("img"), slide.picture);
    button.addEventListener("click", () => showSingle(index));
    const tick = element("input", { type: "checkbox", disabled: true });
    tick.addEventListener("change", () => {
        tick.checked ? unticked.delete(index) : unticked.add(index);
        showSlides();
    });
    return element("div", { className: "slide" }, button, element("label", {}, tick, element("span", {}, index + 1)));
}

// -- into the document ------------------------------------------------------------------------------------------------

function setApplying(isOn) {
    applying = isOn;
    find("cancel").hidden = !isOn;
    find("close").disabled = isOn;
    showProgress(find("progress"), isOn ? 0 : null);
    showSlides();
}

async function apply() {
    const indexes = changes();
    setApplying(true);
    say(words.fetching);
    call("sendInfoCollect", {
        eventName: "zq_fulltextbeauty_button_click",
        props: { btn_name: "apply", func: [...used].join(), slides: indexes.length, pages: added.size },
    });
    const answer = await call("applyDoc", {
        dlInfo: indexes.length ? preview.url : "",
        applySlideIndexs: indexes,
        instertSlideIds: [...added.keys()].map(String),
    });
    if (answer?.is_ok === false)
        endApply(false, words.notApplied);
}

function endApply(ok, text) {
    if (!applying)
        return;
    setApplying(false);
    say(text, !ok && text !== words.stopped);
    if (!ok)
        return;
    document.body.classList.add("applied");
    find("close").classList.add("primary");
    find("apply").disabled = true;
    added.clear();
    preview = null;
    find("close").focus();
}

function close() {
    if (applying)
        return;
    const isApplied = document.body.classList.contains("applied");
    call("closeWebview", { useFunc: [...used].join(), hasDirtySlide: Boolean(preview) && !isApplied });
}

async function openMore() {
    if (tab === "color")
        await call("showMoreThemeColor", { source: "fulltext" });
    else if (tab === "layout")
        await call("notifyToPomraFeature", { targetid: "TpSingleBeautify" });
    else
        await call("showSideWidget", { source: "fulltext" });
    close();
}

on("updateDownloadPercent", ({ result }) => applying && showProgress(find("progress"), result));
on("beginApplyTemplate", () => {
    find("cancel").hidden = true; // a step of the document ends by itself
    say(words.inserting);
});
on("downloadTemplateFailed", () => endApply(false, words.notArrived));
on("applyTemplateFinished", ({ result }) => endApply(result, result ? words.done : words.notApplied));

find("apply").addEventListener("click", apply);
find("close").addEventListener("click", close);
find("retry").addEventListener("click", makePreview);
find("back").addEventListener("click", () => showSingle(null));
find("more").addEventListener("click", openMore);
find("feedback").addEventListener("click", () => call("util.innerOpenUrl", { url: new URL("/feedback/pc", location).href }));
find("cancel").addEventListener("click", async () => {
    await call("stopDownload", { by: "user" });
    endApply(false, words.stopped);
});
find("all").addEventListener("change", () => {
    unticked = find("all").checked ? new Set() : new Set(preview.slides.keys());
    showSlides();
});
onEscape(() => (applying ? find("cancel").click() : single === null ? close() : showSingle(null)));

// -- the start --------------------------------------------------------------------------------------------------------

async function load() {
    show("loading");
    try {
        offers = await post(`${services}options`, { objectKey, docid: documentId });
    } catch (error) {
        show(error instanceof TypeError ? "offline" : "failed");
        return;
    }
    offers.slides = offers.slides ?? [];
    find("slides").replaceChildren(...offers.slides.map(slideTile));
    fillRow(find("tabs"), tabNames.map(value => ({ value, text: words[value] })), tab, value => {
        tab = value;
        showPanel();
    });
    showPanel();
    show("content");
    showSlides();
}

addStates(find("content"), load);
start(texts).then(async table => {
    words = table;
    const answers = ["getUploadDocObjKey", "getDocInfo", "getPageRatio", "getMasterLayoutInfo"].map(name => call(name));
    const [upload, info, ratio, master] = await Promise.all(answers);
    objectKey = upload?.slideObjKey ?? "";
    documentId = info?.docID ?? "";
    presentLook = master?.is_ok ? master.tdx : 0;
    find("content").style.setProperty("--height", ratio?.ratioType === 0 ? "56.25%" : "75%");
    call("showView");
    load();
});
