// Themes, looks and layouts, by the names that the service and new presentations give them.

const chinese = {
    Plain: "简洁", Harbour: "港湾", Terracotta: "陶土", Midnight: "午夜", Grove: "林间", Ink: "水墨", Sunrise: "朝阳",
    Slate: "岩板", Orchid: "兰花", Eclipse: "月影", Vermilion: "朱红", Daybreak: "破晓", Bamboo: "竹韵",
    Lacquer: "漆器", Lagoon: "泻湖", Graphite: "石墨", Carnival: "嘉年华",
};

export const lookName = name => document.documentElement.lang === "zh" ? chinese[name] ?? name : name;

const layouts = [
    ["title", "Title Slide", "标题幻灯片"], ["body", "Title and Content", "标题和内容"], ["sectionTitle", "Section Header", "节标题"],
    ["text", "Title Only", "仅标题"], ["two", "Two Content", "两栏内容"], ["contents", "Contents", "目录"],
    ["comparison", "Comparison", "比较"], ["blank", "Blank", "空白"], ["picture", "Picture with Caption", "图片与标题"],
    ["wide", "Content Only", "仅内容"], ["", "Content Only", "内容"], ["endPage", "End Slide", "末尾幻灯片"], ["", "Title and Subtitle", "标题和副标题"],
    ["", "Title and Vertical Text", "标题和竖排文字"], ["", "Vertical Title and Text", "垂直排列标题与文本"],
    ["", "Vertical Title and Text", "竖排标题与文本"],
];

// Those that somebody has named himself keep their names.
export function layoutName(name) {
    const plain = name.replace(/^(\d+_|bare )/, "");
    const known = plain && layouts.find(names => names.includes(plain));
    return known ? known[document.documentElement.lang === "zh" ? 2 : 1] : name;
}
