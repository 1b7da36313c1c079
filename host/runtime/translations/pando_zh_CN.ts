<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Names of layouts are the same in every language: files are known by them. -->
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>pando_pandocore</name>
    <message>
        <source>Title Slide</source>
        <translation>标题幻灯片</translation>
    </message>
    <message>
        <source>Title and Content</source>
        <translation>标题和内容</translation>
    </message>
    <message>
        <source>Section Header</source>
        <translation>节标题</translation>
    </message>
    <message>
        <source>Two Content</source>
        <translation>两栏内容</translation>
    </message>
    <message>
        <source>Comparison</source>
        <translation>比较</translation>
    </message>
    <message>
        <source>Title Only</source>
        <translation>仅标题</translation>
    </message>
    <message>
        <source>Blank</source>
        <translation>空白</translation>
    </message>
    <message>
        <source>Picture with Caption</source>
        <translation>图片与标题</translation>
    </message>
    <message>
        <source>Vertical Title and Text</source>
        <translation>竖排标题与文本</translation>
    </message>
    <message>
        <source>Content</source>
        <translation>内容</translation>
    </message>
    <message>
        <source>Content Only</source>
        <translation>内容</translation>
    </message>
    <message>
        <source>End Slide</source>
        <translation>末尾幻灯片</translation>
    </message>
    <message>
        <source>New Slide</source>
        <translation>新建幻灯片</translation>
    </message>
    <message>
        <source>insert slide</source>
        <translation>插入幻灯片</translation>
    </message>
    <message>
        <source>Please Enter Your Title Here</source>
        <translation>请在此处输入您的标题</translation>
    </message>
    <message>
        <source>Please Enter Your SubTitle Here</source>
        <translation>请在此处输入您的副标题</translation>
    </message>
    <message>
        <source>Please Enter Your Text Here.</source>
        <translation>请在此处输入您的文本。</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Page Setup</source>
        <translation>页面设置</translation>
    </message>
    <message>
        <source>Design Template</source>
        <translation>设计模板</translation>
    </message>
    <message>
        <source>Delete Slide</source>
        <translation>删除幻灯片</translation>
    </message>
    <message>
        <source>Insert Table</source>
        <translation>插入表格</translation>
    </message>
    <message>
        <source>Insert Rows Above</source>
        <translation>在上方插入行</translation>
    </message>
    <message>
        <source>Insert Rows Below</source>
        <translation>在下方插入行</translation>
    </message>
    <message>
        <source>Insert Columns to the Left</source>
        <translation>在左侧插入列</translation>
    </message>
    <message>
        <source>Insert Columns to the Right</source>
        <translation>在右侧插入列</translation>
    </message>
    <message>
        <source>Delete Columns</source>
        <translation>删除列</translation>
    </message>
    <message>
        <source>Delete Rows</source>
        <translation>删除行</translation>
    </message>
    <message>
        <source>Beautify Document</source>
        <translation>美化文档</translation>
    </message>
    <message>
        <source>Add Flash Picture</source>
        <translation>添加轮播图片</translation>
    </message>
    <message>
        <source>Delete Flash Picture</source>
        <translation>删除轮播图片</translation>
    </message>
    <message>
        <source>Switching Speed</source>
        <translation>切换速度</translation>
    </message>
    <message>
        <source>Set Multipicture Rotation</source>
        <translation>设置多图轮播</translation>
    </message>
</context>
<context>
    <name>ovo_dguil</name>
    <message>
        <source>Resize Object</source>
        <translation>调整对象大小</translation>
    </message>
    <message>
        <source>move object</source>
        <translation>移动对象</translation>
    </message>
    <message>
        <source>font</source>
        <translation>字体</translation>
    </message>
</context>
<context>
    <name>pando_pandodata</name>
    <message>
        <source>Click to add title</source>
        <translation>单击此处添加标题</translation>
    </message>
    <message>
        <source>Click to add text</source>
        <translation>单击此处添加文本</translation>
    </message>
    <message>
        <source>Click to add subtitle</source>
        <translation>单击此处添加副标题</translation>
    </message>
    <message>
        <source>Click icon to add picture</source>
        <translation>单击图标添加图片</translation>
    </message>
</context>
</TS>
