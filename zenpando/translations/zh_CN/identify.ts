<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>QObject</name>
    <message>
        <source>The title</source>
        <translation>标题</translation>
    </message>
    <message>
        <source>Add the title</source>
        <translation>添加标题</translation>
    </message>
    <message>
        <source>Click add header</source>
        <translation>单击添加标题</translation>
    </message>
    <message>
        <source>Click here to add the headline content</source>
        <translation>单击此处添加标题内容</translation>
    </message>
    <message>
        <source>Thanks</source>
        <translation>谢谢</translation>
    </message>
    <message>
        <source>Thanks for viewing</source>
        <translation>谢谢观看</translation>
    </message>
    <message>
        <source>Add a subtitle</source>
        <translation>添加副标题</translation>
    </message>
    <message>
        <source>Click to add a subtitle</source>
        <translation>单击此处添加副标题</translation>
    </message>
    <message>
        <source>Click here to add the subtitle, The text is an extract of your thoughts.</source>
        <translation>单击此处添加副标题，文字是您思想的提炼，请尽量言简意赅地阐述观点。</translation>
    </message>
    <message>
        <source>Add the sub title</source>
        <translation>添加标题</translation>
    </message>
    <message>
        <source>Click here to add a title</source>
        <translation>单击此处添加标题</translation>
    </message>
    <message>
        <source>Click here to add a subtitle</source>
        <translation>单击此处添加小标题</translation>
    </message>
    <message>
        <source>Add body.</source>
        <translation>添加正文。</translation>
    </message>
    <message>
        <source>Click here to add text.</source>
        <translation>单击此处添加正文。</translation>
    </message>
    <message>
        <source>Click here to add the text, The text is an extract of your thoughts.</source>
        <translation>单击此处添加正文，文字是您思想的提炼，请尽量言简意赅地阐述观点。</translation>
    </message>
    <message>
        <source>Click here to add the subtitle,</source>
        <translation>单击此处添加副标题，</translation>
    </message>
    <message>
        <source>Click here to add the text,</source>
        <translation>单击此处添加正文，</translation>
    </message>
    <message>
        <source>The text is an extract of your thoughts.In order to demonstrate the good effect of the release, please brief and elaborate your views.</source>
        <translation>文字是您思想的提炼，为了演示的效果，请简要地阐述观点。</translation>
    </message>
    <message>
        <source>Your content has been concise and to the point, every word, but the information is intricate, intricate, need to use more words to express; But please try your best to refine the essence of the thought, otherwise easy to cause the viewer's reading pressure, counterproductive.</source>
        <translation>您的内容也许已经很精炼，但信息繁多，需要更多文字来表达；仍请尽量提炼要点，以免观众读得吃力，适得其反。</translation>
    </message>
    <message>
        <source>Just as we all want to change the world and bring light to others, but more often than not we just need to plant a seed that will naturally be blown by the breeze and nourished by rain and dew.</source>
        <translation>我们都想改变世界、照亮他人，但多数时候只需种下一粒种子，自会有风雨滋养它。</translation>
    </message>
    <message>
        <source>Proper expression of views, often times with half the effort.</source>
        <translation>观点表达得当，往往事半功倍。</translation>
    </message>
    <message>
        <source>By the time your content reaches this point, it may not be used purely for demonstration purposes, but most likely for reading. Whether it's spreading ideas, sharing knowledge, or reporting work, it's important to be specific, but be sure to keep the information frame clear so that the content is organized and the page is simple and easy to read.</source>
        <translation>内容写到这里，多半已不只是用于演示，而是供人阅读。无论传播观点、分享知识还是汇报工作，详尽固然重要，也请保持框架清晰，让内容有条理，页面简洁易读。</translation>
    </message>
    <message>
        <source>If your content is really important and difficult to simplify, use segmentation to simply tease out and refine the content so that the logical framework is relatively clear.</source>
        <translation>如果内容确实重要又难以精简，可以分段梳理和提炼，使逻辑更加清楚。</translation>
    </message>
    <message>
        <source>In order to let you have the more intuitive feelings, and to further ease of use, we set the text to the greatest extent, when you type the words here, that is on the verge of pages contained ceiling, if there are more content, please take into consideration the smaller size, but we don't suggest you text font size is less than 14 pounds, please be sure to pay attention to.</source>
        <translation>为了让您看得更直观、用得更方便，这里放入了尽可能多的文字。写到此处，已接近页面的容量上限；如果还有更多内容，可以酌情缩小字号，但不建议小于 14 磅，请多加留意。</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>Arrange: as a row, a column or a grid, with more or fewer items</source>
        <translation>排列：改为一行、一列或网格，增减项目</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Arrange</source>
        <translation>排列</translation>
    </message>
</context>
</TS>
