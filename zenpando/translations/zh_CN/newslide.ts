<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>Inserting slide, Please wait.</source>
        <translation>正在插入幻灯片，请稍候。</translation>
    </message>
    <message>
        <source>New slides from templates, in the look of your deck</source>
        <translation>从模板新建幻灯片，自动采用本文稿的外观</translation>
    </message>
</context>
<context>
    <name>KxNewSlideApplyCtrl</name>
    <message>
        <source>new single slide</source>
        <translation>新建幻灯片</translation>
    </message>
    <message>
        <source>insert fail %1 page</source>
        <translation>%1 张幻灯片未能插入</translation>
    </message>
</context>
<context>
    <name>TemplateTexts</name>
    <message>
        <source>Add a title</source>
        <translation>添加标题</translation>
    </message>
    <message>
        <source>Add a subtitle or a name</source>
        <translation>添加副标题或姓名</translation>
    </message>
    <message>
        <source>Date</source>
        <translation>日期</translation>
    </message>
    <message>
        <source>What happened, in a few words</source>
        <translation>用几个字说明发生了什么</translation>
    </message>
    <message>
        <source>Name it</source>
        <translation>名称</translation>
    </message>
    <message>
        <source>Heading</source>
        <translation>小标题</translation>
    </message>
    <message>
        <source>Say one thing here, in a few words</source>
        <translation>用几个字说明一点</translation>
    </message>
    <message>
        <source>Describe this point in a few words. One clear thought is easier to remember.</source>
        <translation>用几句话说明这一点。一个清晰的想法更容易记住。</translation>
    </message>
    <message>
        <source>Describe this point in a few words. One clear thought is easier to remember than three, so leave out what can just as well be said aloud.</source>
        <translation>用几句话说明这一点。一个清晰的想法比三个更容易记住，可以口头说明的内容不必写上。</translation>
    </message>
    <message>
        <source>Add a subtitle</source>
        <translation>添加副标题</translation>
    </message>
    <message>
        <source>Add the speaker's name</source>
        <translation>添加演讲人姓名</translation>
    </message>
    <message>
        <source>Add the date</source>
        <translation>添加日期</translation>
    </message>
    <message>
        <source>Add an entry</source>
        <translation>添加条目</translation>
    </message>
    <message>
        <source>Add a section title</source>
        <translation>添加章节标题</translation>
    </message>
    <message>
        <source>Add closing words</source>
        <translation>添加结束语</translation>
    </message>
    <message>
        <source>Add text</source>
        <translation>添加文本</translation>
    </message>
    <message>
        <source>Add a heading</source>
        <translation>添加小标题</translation>
    </message>
    <message>
        <source>Contents</source>
        <translation>目录</translation>
    </message>
    <message>
        <source>Thank you</source>
        <translation>谢谢</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Slide Design</source>
        <translation>幻灯片设计</translation>
    </message>
    <message>
        <source>More Designs</source>
        <translation>更多设计</translation>
    </message>
    <message>
        <source>Designs</source>
        <translation>设计</translation>
    </message>
    <message>
        <source>New from Template</source>
        <translation>从模板新建</translation>
    </message>
</context>
</TS>
