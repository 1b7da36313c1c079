"""What the sample talk says, in each language."""

ENGLISH = {
    "lang": "en-US",
    "cover": ("A Garden for Mill Street", "How an empty lot can feed a neighbourhood", "Mara Lindqvist, 12 March 2026"),
    "footer": "Mill Street Garden Society",
    "agenda": ("Agenda", ["Why a garden", "What neighbours asked for", "The site", "Our first season", "Costs and funding",
                          "The harvest so far", "How to join", "Questions"]),
    "section": ("Why a garden", "What we learned from 240 neighbours"),
    "short": ("Three goals", ["Fresh food close to home", "A place to meet", "More room for nature"]),
    "long": ("What neighbours asked for", [
        "Raised beds: people with a wheelchair or a bad back want to work without bending down",
        "Shared tools: hardly anybody has room to keep a spade or a wheelbarrow at home",
        "Evening hours: most families can only come after six, so the gate should stay open until dusk",
        "Lessons for children: the primary school would like to send one class every week",
        "A quiet corner: older neighbours asked for benches in the shade, away from the street"]),
    "nested": ("Our first season", ["Spring", "\tClear the lot and test the soil", "\tBuild twenty beds", "Summer",
                                    "\tWater in turns", "\tHold an open day in July", "Autumn",
                                    "\tShare the harvest as the [society's rules] say", "\tPlant fruit trees"]),
    "prose": ("The story of the lot", [
        "For forty years a flour mill stood at the end of the street. After it burned down, the lot lay behind a fence, "
        "and the town found no buyer for it.",
        "Last winter a few neighbours asked whether they might borrow it. The council agreed to a lease of ten years, "
        "on the condition that the garden stays open to everybody."]),
    "photo": ("The site", ["1,800 square metres, facing south", "Sun for nine hours a day", "Five minutes from the school"]),
    "screenshot": ("Booking a bed online", "Pick a free bed", "Confirm here"),
    "table": ("Costs by year", [["Item", "2026", "2027", "2028", "2029", "Total"],
                                ["Soil and compost", "4,200", "900", "900", "950", "6,950"],
                                ["Raised beds", "6,000", "1,500", "0", "600", "8,100"],
                                ["Water", "1,100", "750", "780", "800", "3,430"],
                                ["Tools and shed", "3,400", "300", "300", "350", "4,350"],
                                ["Seeds and trees", "950", "600", "450", "450", "2,450"],
                                ["Insurance", "380", "380", "400", "400", "1,560"]]),
    "chart": ("The harvest keeps growing", ["June", "July", "August", "September"], ["Vegetables (kg)", "Fruit (kg)"]),
    "flow": ("How to join", ["Apply online", "Meet a mentor", "Get your bed", "Start planting"],
             "Source: rules of the society, January 2026"),
    "cards": ("Who does what", [("Members", "Look after their own beds"), ("Mentors", "Help beginners in their first year"),
                                ("The town", "Gives land and water")]),
    "end": ("Thank you", "garden@example.org"),
    "note": "Ask who in the room has grown vegetables before.",
}

CHINESE = {
    "lang": "zh-CN",
    "cover": ("磨坊街社区花园", "让一块空地养活一个街区", "林晓雨，2026年3月12日"),
    "footer": "磨坊街花园协会",
    "agenda": ("目录", ["为什么建花园", "居民的需求", "场地情况", "第一个种植季", "成本与资金", "目前的收成", "如何加入", "问答"]),
    "section": ("为什么建花园", "来自240位居民的声音"),
    "short": ("三个目标", ["家门口的新鲜蔬菜", "邻里相聚的场所", "给自然更多空间"]),
    "long": ("居民的需求", [
        "高位种植箱：坐轮椅或腰部不适的居民希望不用弯腰就能劳作",
        "共享工具：几乎没有人家里放得下铁锹和手推车",
        "晚间开放：多数家庭六点以后才有空，大门应开放到天黑",
        "儿童课堂：附近的小学希望每周安排一个班级来上课",
        "安静角落：年长的居民希望在远离街道的树荫下设置长椅"]),
    "nested": ("第一个种植季", ["春季", "\t清理场地并检测土壤", "\t搭建二十个种植箱", "夏季", "\t轮流浇水", "\t七月举办开放日",
                               "秋季", "\t按照[协会章程]分享收成", "\t种植果树"]),
    "prose": ("这块空地的故事", [
        "街道尽头曾有一座面粉厂，运转了四十年。一场大火之后，这块地一直被围栏圈着，始终没有找到买主。",
        "去年冬天，几位居民提出能否借用这块地。街道同意出租十年，条件是花园必须向所有人开放。"]),
    "photo": ("场地情况", ["面积1800平方米，坐北朝南", "每天日照九小时", "距离学校步行五分钟"]),
    "screenshot": ("在线预订种植箱", "选择空闲的种植箱", "在这里确认"),
    "table": ("历年成本", [["项目", "2026", "2027", "2028", "2029", "合计"]] + [
        [name, *row[1:]] for name, row in zip(["土壤与堆肥", "种植箱", "水费", "工具与库房", "种子与树苗", "保险"],
                                              ENGLISH["table"][1][1:])]),
    "chart": ("收成持续增长", ["六月", "七月", "八月", "九月"], ["蔬菜（公斤）", "水果（公斤）"]),
    "flow": ("如何加入", ["在线申请", "认识导师", "领取种植箱", "开始种植"], "资料来源：协会章程，2026年1月"),
    "cards": ("分工", [("会员", "照看自己的种植箱"), ("导师", "帮助第一年的新手"), ("街道", "提供土地和用水")]),
    "end": ("谢谢", "garden@example.org"),
    "note": "问问在场的人谁种过菜。",
}

LANGUAGES = {"en": ENGLISH, "zh": CHINESE}
HARVEST = [[42, 118, 176, 205], [8, 31, 64, 92]]
