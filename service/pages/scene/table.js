// The selected table: its skins in the colours of the deck, and a row that stands out.

import { call, show } from "../common/page.js";
import { element, mark, tile } from "../common/parts.js";
import { contrastToWhite, emphasisPicture, mix, skinNumbers, skinPicture } from "./tableskins.js";

document.head.append(element("link", { rel: "stylesheet", href: "table.css" }));

export const texts = {
    en: {
        title: "Table design",
        colors: "Leading color",
        color: number => `Accent ${number}`,
        skins: "Skins",
        emphasis: "Highlighted row",
        row: "Row",
        none: "None",
        tidy: "Tidy up",
        tidying: "Tidying your table…",
        hint: "“Tidy up” fits the table, too. Each further click brings the next skin.",
        tidied: "Tidied, in plain grey. Another click brings a skin.",
        nextSkin: name => `Tidied: ${name}. Another click brings the next skin.`,
        notChanged: "This didn't work. Your table is as it was.",
        noTable: "There is no table on this slide",
        noTableHint: "Select a table, then open this window again.",
        noHead: "This table needs a head row and a row below it",
        noHeadHint: "Insert a row, then open this window again.",
        names: ["Ruled", "Framed", "Dark corner", "Plain grid", "Color heads", "Lines only", "Wide gaps", "Color names",
            "Stripes", "Color rows", "Chequered"],
        styles: { 1: "Outlined", 2: "Filled", 3: "Tinted" },
    },
    zh: {
        title: "表格设计",
        colors: "主色",
        color: number => `强调色 ${number}`,
        skins: "样式",
        emphasis: "突出显示行",
        row: "行",
        none: "无",
        tidy: "一键整理",
        tidying: "正在整理表格…",
        hint: "“一键整理”还会调整表格大小。每次再单击会换下一个样式。",
        tidied: "已整理为素灰样式。再次单击可换上样式。",
        nextSkin: name => `已整理：${name}。再次单击可换下一个样式。`,
        notChanged: "操作未成功，表格保持原样。",
        noTable: "此幻灯片上没有表格",
        noTableHint: "请选中表格后重新打开此窗口。",
        noHead: "表格需要表头行，且下方至少有一行",
        noHeadHint: "请插入一行后重新打开此窗口。",
        names: ["粗线", "边框", "深色角", "网格", "彩色表头", "仅线条", "宽间隔", "彩色首列", "条纹列", "彩色行", "棋盘"],
        styles: { 1: "轮廓", 2: "填充", 3: "浅色" },
    },
};

const accentCount = 6;
let theme = []; // ten colours, without their signs
let lead = 1; // the accent that leads, from 1
let skin = null; // what the application knows of the table
let emphasis = null;
let row = 1;

const readable = color => {
    let darker = color;
    for (let part = 0.05; contrastToWhite(darker) < 4.5; part += 0.05)
        darker = mix(color, "000000", part);
    return darker;
};
const accents = () => Array.from({ length: accentCount }, (_, i) => theme[4 + ((lead - 1 + i) % accentCount)]);
const skinArguments = skinIdx => ({ skinIdx, colorIdx: String(lead), rgbs: [...theme.slice(0, 4), ...accents()] });
const emphasisArguments = id => ({ type: "emphasize", row, id });

// Pointers are faster than tables: only the last choice is shown.
let wanted = null;
let shown = null;
let work = Promise.resolve();
function showOnSlide(choice) {
    wanted = choice;
    work = work.then(async () => {
        if (shown === wanted)
            return;
        shown = wanted;
        await (shown ? call("beginOpPreview", shown) : call("endOpPreview"));
    });
}

function offer(frame, made, choice, take) {
    made.onmouseenter = () => frame.busy || showOnSlide(choice());
    made.onmouseleave = () => frame.busy || showOnSlide(null);
    made.onclick = async () => {
        if (frame.busy)
            return;
        frame.busy = true; // the pointer may go on
        await work;
        const answer = await take();
        wanted = shown = null;
        frame.busy = false;
        frame.say(answer?.isOk ? "" : frame.words.notChanged, !answer?.isOk);
        await readTable(frame);
    };
    return made;
}

function markAll(frame) {
    const markIn = (list, test) => {
        const choices = frame.content.querySelector(list);
        mark(choices, [...choices.children].find(test) ?? null);
    };
    const used = skin.colorIdx && String(skin.skinIdx); // a table without a skin has number -1, too
    markIn(".accents", one => one.dataset.color === String(lead));
    markIn(".skins", one => one.dataset.skin === used);
    markIn(".emphases", one => one.dataset.style === String(emphasis.id));
    frame.content.querySelector(".emphases").closest("section").hidden = emphasis.columnCnt < 2;
}

function drawSkins(frame) {
    for (const made of frame.content.querySelectorAll("[data-skin]"))
        made.querySelector("img").src = skinPicture(made.dataset.skin, accents());
    for (const made of frame.content.querySelectorAll("[data-style] img"))
        made.src = emphasisPicture(Number(made.closest("[data-style]").dataset.style), accents()[0]);
}

function accentRow(frame) {
    const list = element("div", { className: "swatches accents" });
    list.setAttribute("role", "radiogroup");
    for (let number = 1; number <= accentCount; ++number) {
        const color = element("i");
        color.style.background = `#${theme[3 + number]}`;
        const button = element("button", { title: frame.words.color(number), onclick: () => {
            lead = number;
            drawSkins(frame);
            markAll(frame);
        } }, color);
        button.setAttribute("role", "radio");
        button.setAttribute("aria-label", button.title);
        button.dataset.color = number;
        list.append(button);
    }
    return list;
}

function listOfTiles(className, tiles) {
    const list = element("div", { className: `tiles ${className}` }, ...tiles);
    list.setAttribute("role", "listbox");
    return list;
}

function skinTiles(frame) {
    return listOfTiles("skins", skinNumbers.map(number => {
        const made = tile({ name: frame.words.names[number + 1] });
        made.dataset.skin = number;
        return offer(frame, made, () => skinArguments(number), () => call("setSkin", skinArguments(number)));
    }));
}

function emphasisTiles(frame) {
    const none = tile({ name: frame.words.none, className: "none" });
    none.dataset.style = 0;
    none.querySelector("img").remove();
    offer(frame, none, () => null, () => call("clearEmphasize"));
    return listOfTiles("emphases", [none, ...[1, 2, 3].map(style => {
        const made = tile({ name: frame.words.styles[style] });
        made.dataset.style = style;
        return offer(frame, made, () => emphasisArguments(style), () => call("setEmphasize", emphasisArguments(style)));
    })]);
}

function rowSlider(frame) {
    const number = element("output", {}, row);
    const range = element("input", { type: "range", min: 1, max: emphasis.rowCnt, value: row });
    range.setAttribute("aria-label", frame.words.row);
    range.oninput = () => {
        row = Number(range.value);
        number.value = row;
        if (emphasis.id)
            showOnSlide(emphasisArguments(emphasis.id));
    };
    range.onchange = async () => {
        if (!emphasis.id)
            return;
        await work;
        await call("setEmphasize", emphasisArguments(emphasis.id));
        wanted = shown = null;
    };
    return element("label", { className: "row" }, frame.words.row, range, number);
}

function sayEmpty(title, hint) {
    const state = document.getElementById("empty");
    state.querySelector("strong").textContent = title;
    state.querySelector("span").textContent = hint;
    show("empty");
}

async function readTable(frame) {
    const { words } = frame;
    skin = await call("getSkinInfo");
    emphasis = skin && (await call("getEmphasizeInfo"));
    if (!skin)
        return sayEmpty(words.noTable, words.noTableHint);
    if (!emphasis.rowCnt)
        return sayEmpty(words.noHead, words.noHeadHint);
    const slider = frame.content.querySelector("input[type=range]");
    if (slider) {
        slider.max = emphasis.rowCnt;
        markAll(frame);
        show("content");
    }
    return true;
}

async function tidy(frame) {
    const { words } = frame;
    if (frame.busy)
        return;
    const next = skin.onekeySkinIdx + 1;
    const skinIdx = skinNumbers[Math.max(0, next) % skinNumbers.length];
    frame.setBusy(true);
    frame.say(words.tidying);
    await work;
    const answer = await call("onekeyStructBeautify", { ...skinArguments(skinIdx), onekeySkinIdx: next });
    wanted = shown = null;
    frame.setBusy(false);
    await readTable(frame);
    const isGrey = skin?.colorIdx === "l";
    if (answer?.isOk)
        frame.say(isGrey ? words.tidied : words.nextSkin(words.names[skin.skinIdx + 1]));
    else
        frame.say(words.notChanged, true);
}

export const refresh = frame => frame.busy || readTable(frame);

export async function open(frame) {
    const colors = (await call("getCurrentThemeColor")) ?? [];
    theme = colors.slice(0, 10).map((color, i) => {
        const plain = color.replace("#", "").toUpperCase();
        return i < 4 ? plain : readable(plain);
    });
    if (!(await readTable(frame)))
        return;
    lead = /^[1-6]$/.test(skin.colorIdx) ? Number(skin.colorIdx) : 1;
    const selected = await call("getPreviewEmphasizeInfo");
    row = emphasis.currentRow || (selected?.isOk ? selected.emphasizeRow : 1);
    frame.content.replaceChildren(
        frame.section(frame.words.colors, accentRow(frame)),
        frame.section(frame.words.skins, skinTiles(frame)),
        frame.section(frame.words.emphasis, rowSlider(frame), emphasisTiles(frame)));
    const [button] = frame.showActions({ text: frame.words.tidy, run: () => tidy(frame), primary: true });
    button.id = "tidy";
    frame.say(frame.words.hint);
    drawSkins(frame);
    markAll(frame);
    frame.ready();
}
