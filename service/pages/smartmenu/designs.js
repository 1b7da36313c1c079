// What the strip and the grid share: their words, and how an offer is named and made.

import { lookName } from "../common/names.js";
import { call, start } from "../common/page.js";

const texts = {
    en: {
        loading: "Looking for designs that fit this slide…",
        emptyTitle: "No design fits this slide",
        emptyHint: "A slide with less on it has more to choose from.",
        frameTitle: "These frames have no room here",
        frameHint: "One of the pictures would be too small to see. Choose other frames.",
        blankTitle: "There is nothing on this slide yet",
        blankHint: "Add a title, some points or a picture, then press Beautify again.",
        offlineTitle: "The designs can't be reached",
        failedTitle: "The designs couldn't be made",
        notApplied: "The design wasn't applied. Your slide is as it was.",
        notArrived: "The design didn't arrive. Check your connection, then try again.",
        applying: "Applying the design…",
        denyCrop: "Don't crop",
        logoColors: "Logo colors",
        wholeDeck: "Whole deck",
        wholePictures: "Whole pictures",
        adjustCollage: "Adjust by hand",
        adjusting: "Drag the pictures and borders on the slide, then click the tick there.",
        original: "Original",
        more: "More",
        allDesigns: "All designs",
        look: "Look",
        arrangement: "Arrangement",
        all: "All",
    },
    zh: {
        loading: "正在为当前幻灯片寻找合适的设计…",
        emptyTitle: "没有适合这张幻灯片的设计",
        emptyHint: "内容少一些的幻灯片会有更多选择。",
        frameTitle: "这里放不下这种拼图",
        frameHint: "其中有图片会小得看不清。请选择其他样式。",
        blankTitle: "这张幻灯片还没有内容",
        blankHint: "请先添加标题、要点或图片，然后再次点击“美化”。",
        offlineTitle: "无法获取设计",
        failedTitle: "无法生成设计",
        notApplied: "未能应用此设计，幻灯片保持原样。",
        notArrived: "设计获取失败。请检查网络连接，然后重试。",
        applying: "正在应用设计…",
        denyCrop: "不裁剪图片",
        logoColors: "徽标颜色",
        wholeDeck: "全文",
        wholePictures: "显示完整图片",
        adjustCollage: "手动调整",
        adjusting: "请在幻灯片上拖动图片和边界，然后点击那里的对勾。",
        original: "原稿",
        more: "更多",
        allDesigns: "全部设计",
        look: "风格",
        arrangement: "版式",
        all: "全部",
    },
};

// Features, looks and arrangements by the service's names, in English and Chinese.
const names = {
    "": ["Designs", "设计"],
    beautitable: ["Table", "表格"],
    beautivideo: ["Video", "视频"],
    carousel: ["Carousel", "轮播"],
    collage: ["Collage", "拼图"],
    creativecrop: ["Creative crop", "创意裁剪"],
    creativecutout: ["Cutout", "抠图"],
    texttodiagram: ["Diagram", "图示"],

    own: ["This deck", "当前风格"],

    classic: ["Classic", "经典"],
    arrows: ["Arrows", "箭头"],
    aside: ["Title aside", "侧边标题"],
    bands: ["Bands", "色带"],
    banner: ["Banner", "横幅"],
    card: ["Card", "单卡片"],
    cards: ["Cards", "卡片"],
    centred: ["Centered", "居中"],
    columns: ["Columns", "分栏"],
    corners: ["Corners", "四角"],
    "collage-above": ["Text below", "文字在下"],
    "collage-below": ["Text above", "文字在上"],
    "collage-left": ["Text right", "文字居右"],
    "collage-right": ["Text left", "文字居左"],
    "cover-beside": ["Side by side", "左右排列"],
    "cover-stacked": ["Stacked", "上下排列"],
    "cover-band": ["Picture band", "横幅图片"],
    "cover-left": ["Picture left", "图片居左"],
    "cover-right": ["Picture right", "图片居右"],
    "crop-arch": ["Arch", "拱门"],
    "crop-blob": ["Pebble", "卵石"],
    "crop-brush": ["Brush stroke", "笔触"],
    "crop-honeycomb": ["Honeycomb", "蜂巢"],
    "crop-printed": ["Print", "相片"],
    "crop-ring": ["Ring", "圆环"],
    "crop-stripes": ["Stripes", "斜条"],
    "crop-tiles": ["Tiles", "方格"],
    "cutout-arch": ["Arch", "拱形"],
    "cutout-disc": ["Disc", "圆形"],
    "cutout-panel": ["Panel", "色板"],
    "cutout-stage": ["Stage", "舞台"],
    cycle: ["Cycle", "循环"],
    framed: ["Framed", "边框"],
    gallery: ["Gallery", "图集"],
    grid: ["Grid", "网格"],
    honeycomb: ["Honeycomb", "蜂巢"],
    labels: ["Labels", "标签"],
    numbers: ["Numbers", "编号"],
    "object-above": ["Text below", "文字在下"],
    "object-aside": ["Text right", "文字居右"],
    "object-below": ["Text above", "文字在上"],
    "object-right": ["Text left", "文字居左"],
    open: ["Open", "留白"],
    orbit: ["Orbit", "环绕"],
    path: ["Path", "路径"],
    "picture-band": ["Picture band", "横幅图片"],
    "picture-belt": ["Picture belt", "通栏图片"],
    "picture-edge": ["To the edge", "图片出血"],
    "picture-left": ["Picture left", "图片居左"],
    "picture-right": ["Picture right", "图片居右"],
    "picture-rows": ["Picture rows", "图文分行"],
    pyramid: ["Pyramid", "金字塔"],
    rows: ["Rows", "横条"],
    ruled: ["Ruled list", "分隔列表"],
    stairs: ["Stairs", "阶梯"],
    steps: ["Steps", "步骤"],
    "table-banded": ["Banded", "隔行底色"],
    "table-column": ["First column", "突出首列"],
    "table-dark": ["Dark head", "深色表头"],
    "table-grid": ["Grid lines", "网格线"],
    "table-lines": ["Lines", "横线"],
    "table-soft": ["Soft", "柔和"],
    tiles: ["Tiles", "色块"],
    timeline: ["Timeline", "时间轴"],
    "two-columns": ["Two columns", "双栏"],
    whole: ["As it is", "保持布局"],

    boxes: ["Boxes", "文字框"],
    numbered: ["Numbered", "编号列表"],
    branches: ["Branches", "分支"],
    carded: ["Carded list", "卡片列表"],
    "carousel-above": ["Text below", "文字在下"],
    "carousel-below": ["Text above", "文字在上"],
    "carousel-leaf": ["Leaf", "叶形"],
    "carousel-left": ["Text right", "文字居右"],
    "carousel-left-leaf": ["Leaf, text right", "叶形，文字居右"],
    "carousel-plain": ["Plain", "简洁"],
    "carousel-right": ["Text left", "文字居左"],
    "carousel-right-plain": ["Plain, text left", "简洁，文字居左"],
    "carousel-round": ["Round", "圆形"],
    "carousel-wipe": ["Wipe", "擦除"],
    descent: ["Descent", "递降"],
    frames: ["Frames", "方框"],
    funnel: ["Funnel", "漏斗"],
    hub: ["Hub", "中心辐射"],
    ladder: ["Ladder", "梯级"],
    loop: ["Loop", "环形"],
    mosaic: ["Mosaic", "拼贴"],
    roll: ["Roll", "名录"],
    scales: ["Scales", "对比"],
    sides: ["Two sides", "两侧"],
    tabs: ["Tabs", "标签"],
    track: ["Track", "轨道"],
    "video-across": ["Across", "横贯"],
    "video-band": ["Video band", "横幅视频"],
    "video-beside": ["Text beside", "图文并排"],
    "video-screen": ["Screen", "屏幕"],
};

export function nameOf(key) {
    const plain = () => key.replace(/^./, letter => letter.toUpperCase()).replaceAll("-", " ");
    return names[key]?.[document.documentElement.lang === "zh" ? 1 : 0] ?? lookName(plain());
}

export function lookOf(design) {
    return design.look ?? design.name ?? "own";
}

// A look's own arrangements are named after it.
export function arrangementOf(design) {
    const { arrangement } = design;
    return !arrangement || arrangement.split("-")[0] === lookOf(design).toLowerCase() ? "classic" : arrangement;
}

export function idOf(design) {
    const wishes = [...Object.values(design.collage ?? {}), ...(design.isRecolored ? ["recolored"] : [])];
    return [design.sid, lookOf(design), design.arrangement, ...wishes].join("|");
}

// Only those with a look of their own can take other colors than it has.
export const hasColors = design => lookOf(design) !== "own";

export function inColors(designs, colors) {
    return designs.filter(hasColors).map(design =>
        ({ ...design, isRecolored: true, applyStyleInfo: { ...design.applyStyleInfo, colorSchemes: { colors } } }));
}

export function addOffers(offers, designs) {
    return offers.add(designs).map((tile, i) => {
        tile.dataset.id = idOf(designs[i]);
        tile.dataset.look = lookOf(designs[i]);
        tile.dataset.arrangement = arrangementOf(designs[i]);
        tile.title = `${nameOf(tile.dataset.look)} · ${nameOf(tile.dataset.arrangement)}`;
        tile.setAttribute("aria-label", tile.title);
        return tile;
    });
}

// Each feature has an apply task of its name.
export function taskOf(design, data) {
    return { name: `apply${design.featureTypes?.[0] ?? "smartlayout"}`, data };
}

// The application tells the strip that a design was applied, but not which one: the grid says that here, beforehand.
export function choicesChannel(keys) {
    return new BroadcastChannel(`choices ${keys.slideObjKey}`);
}

export function say(text, isProblem = false) {
    const line = document.getElementById("message");
    line.textContent = line.title = text;
    line.classList.toggle("problem", isProblem);
}

// Gives the words.
export async function startPage() {
    const words = await start(texts);
    const close = document.getElementById("close");
    close.title = words.close;
    close.setAttribute("aria-label", words.close);
    call("webLoadFinish");
    call("showView");
    return words;
}
