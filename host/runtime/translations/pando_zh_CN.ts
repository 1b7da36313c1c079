<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Names of layouts are the same in every language: files are known by them. -->
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>pando_pandocore</name>
    <message>
        <source>Click to add title</source>
        <translation>单击此处添加标题</translation>
    </message>
    <message>
        <source>Click to add subtitle</source>
        <translation>单击此处添加副标题</translation>
    </message>
    <message>
        <source>Click to add text</source>
        <translation>单击此处添加文本</translation>
    </message>
    <message>
        <source>Click the icon to add a picture</source>
        <translation>单击图标添加图片</translation>
    </message>
    <message>
        <source>Click the icon to add a chart</source>
        <translation>单击图标添加图表</translation>
    </message>
    <message>
        <source>Click the icon to add a table</source>
        <translation>单击图标添加表格</translation>
    </message>
    <message>
        <source>Click the icon to add a diagram</source>
        <translation>单击图标添加图示</translation>
    </message>
    <message>
        <source>Click the icon to add media</source>
        <translation>单击图标添加媒体</translation>
    </message>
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
        <source>The assistant reads the words of your slides to answer. They go to its service and are not kept there. Do you agree?</source>
        <translation>助手需要读取幻灯片中的文字才能作答。这些文字会发送到助手服务，不会在那里保存。您是否同意？</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>停止</translation>
    </message>
    <message>
        <source>Retry</source>
        <translation>重试</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>That didn't work. Your slides are as they were.</source>
        <translation>操作未成功，幻灯片保持原样。</translation>
    </message>
    <message>
        <source>Several Slides</source>
        <translation>多张幻灯片</translation>
    </message>
    <message>
        <source>&quot;%1&quot; can&apos;t be inserted.</source>
        <translation>无法插入“%1”。</translation>
    </message>
    <message>
        <source>&quot;%1&quot; is open. Close it first, or choose another name.</source>
        <translation>“%1”已打开。请先将其关闭，或选择其他名称。</translation>
    </message>
    <message>
        <source>Read-only: save a copy to change it</source>
        <translation>只读：请另存副本后再修改</translation>
    </message>
    <message>
        <source> (read-only)</source>
        <translation>（只读）</translation>
    </message>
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
    <message>
        <source>File</source>
        <translation>文件</translation>
    </message>
    <message>
        <source>Home</source>
        <translation>开始</translation>
    </message>
    <message>
        <source>Insert</source>
        <translation>插入</translation>
    </message>
    <message>
        <source>Design</source>
        <translation>设计</translation>
    </message>
    <message>
        <source>Animations</source>
        <translation>动画</translation>
    </message>
    <message>
        <source>Preview</source>
        <translation>预览</translation>
    </message>
    <message>
        <source>Animation Pane</source>
        <translation>动画窗格</translation>
    </message>
    <message>
        <source>Slide Show</source>
        <translation>放映</translation>
    </message>
    <message>
        <source>View</source>
        <translation>视图</translation>
    </message>
    <message>
        <source>Document</source>
        <translation>文档</translation>
    </message>
    <message>
        <source>Windows</source>
        <translation>窗口</translation>
    </message>
    <message>
        <source>Clipboard</source>
        <translation>剪贴板</translation>
    </message>
    <message>
        <source>Slides</source>
        <translation>幻灯片</translation>
    </message>
    <message>
        <source>Font</source>
        <translation>字体</translation>
    </message>
    <message>
        <source>Paragraph</source>
        <translation>段落</translation>
    </message>
    <message>
        <source>Video</source>
        <translation>视频</translation>
    </message>
    <message>
        <source>Layout</source>
        <translation>版式</translation>
    </message>
    <message>
        <source>Style Clone</source>
        <translation>风格克隆</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>设置</translation>
    </message>
    <message>
        <source>Objects</source>
        <translation>对象</translation>
    </message>
    <message>
        <source>Beautify</source>
        <translation>美化</translation>
    </message>
    <message>
        <source>Start</source>
        <translation>开始放映</translation>
    </message>
    <message>
        <source>Views</source>
        <translation>视图方式</translation>
    </message>
    <message>
        <source>New</source>
        <translation>新建</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>打开</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>Save As</source>
        <translation>另存为</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>New Window</source>
        <translation>新建窗口</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>撤销</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>恢复</translation>
    </message>
    <message>
        <source>Paste</source>
        <translation>粘贴</translation>
    </message>
    <message>
        <source>Cut</source>
        <translation>剪切</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>复制</translation>
    </message>
    <message>
        <source>New Slide</source>
        <translation>新建幻灯片</translation>
    </message>
    <message>
        <source>Duplicate Slide</source>
        <translation>复制幻灯片</translation>
    </message>
    <message>
        <source>Bold</source>
        <translation>加粗</translation>
    </message>
    <message>
        <source>Italic</source>
        <translation>倾斜</translation>
    </message>
    <message>
        <source>Underline</source>
        <translation>下划线</translation>
    </message>
    <message>
        <source>Larger</source>
        <translation>增大</translation>
    </message>
    <message>
        <source>Smaller</source>
        <translation>减小</translation>
    </message>
    <message>
        <source>Font Color</source>
        <translation>字体颜色</translation>
    </message>
    <message>
        <source>Left</source>
        <translation>左对齐</translation>
    </message>
    <message>
        <source>Center</source>
        <translation>居中</translation>
    </message>
    <message>
        <source>Right</source>
        <translation>右对齐</translation>
    </message>
    <message>
        <source>Bullets</source>
        <translation>项目符号</translation>
    </message>
    <message>
        <source>To Front</source>
        <translation>置于顶层</translation>
    </message>
    <message>
        <source>To Back</source>
        <translation>置于底层</translation>
    </message>
    <message>
        <source>Bring to Front</source>
        <translation>置于顶层</translation>
    </message>
    <message>
        <source>Send to Back</source>
        <translation>置于底层</translation>
    </message>
    <message>
        <source>Group</source>
        <translation>组合</translation>
    </message>
    <message>
        <source>Ungroup</source>
        <translation>取消组合</translation>
    </message>
    <message>
        <source>Text Box</source>
        <translation>文本框</translation>
    </message>
    <message>
        <source>Picture</source>
        <translation>图片</translation>
    </message>
    <message>
        <source>Table</source>
        <translation>表格</translation>
    </message>
    <message>
        <source>Chat</source>
        <translation>对话</translation>
    </message>
    <message>
        <source>The assistant can't be reached just now</source>
        <translation>暂时无法连接智能助手</translation>
    </message>
    <message>
        <source>Without your agreement the assistant stays off</source>
        <translation>未经您同意，智能助手不会启用</translation>
    </message>
    <message>
        <source>That can't be done just now</source>
        <translation>暂时无法完成</translation>
    </message>
    <message>
        <source>That was interrupted</source>
        <translation>操作已中断</translation>
    </message>
    <message>
        <source>One moment...</source>
        <translation>请稍候…</translation>
    </message>
    <message>
        <source>The fonts can't be fetched just now</source>
        <translation>暂时无法获取字体</translation>
    </message>
    <message>
        <source>Failed</source>
        <translation>失败</translation>
    </message>
    <message>
        <source>More</source>
        <translation>更多</translation>
    </message>
    <message>
        <source>Discard</source>
        <translation>放弃</translation>
    </message>
    <message>
        <source>Keep</source>
        <translation>保留</translation>
    </message>
    <message>
        <source>What shall I do?</source>
        <translation>需要我做什么？</translation>
    </message>
    <message>
        <source>For example:</source>
        <translation>例如：</translation>
    </message>
    <message>
        <source>Choose one:</source>
        <translation>请选择一个：</translation>
    </message>
    <message>
        <source>Make it blue</source>
        <translation>换成蓝色</translation>
    </message>
    <message>
        <source>A business look</source>
        <translation>商务风格</translation>
    </message>
    <message>
        <source>Friendlier fonts</source>
        <translation>换成亲切一点的字体</translation>
    </message>
    <message>
        <source>Turn this into steps</source>
        <translation>把这段文字变成步骤图</translation>
    </message>
    <message>
        <source>Beautify this slide</source>
        <translation>美化这一页</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>发送</translation>
    </message>
    <message>
        <source>Done. You can also choose another one:</source>
        <translation>已完成。也可以选择其他方案：</translation>
    </message>
    <message>
        <source>The slide has a new design.</source>
        <translation>幻灯片已换上新设计。</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>图示</translation>
    </message>
    <message>
        <source>From Current Slide</source>
        <translation>从当前页开始</translation>
    </message>
    <message>
        <source>Normal</source>
        <translation>普通</translation>
    </message>
    <message>
        <source>Slide Master</source>
        <translation>幻灯片母版</translation>
    </message>
    <message>
        <source>Notes</source>
        <translation>备注</translation>
    </message>
    <message>
        <source>Fit Page</source>
        <translation>适应窗口</translation>
    </message>
    <message>
        <source>Dark Skin</source>
        <translation>深色外观</translation>
    </message>
    <message>
        <source>Features</source>
        <translation>功能</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>删除</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>复制一份</translation>
    </message>
    <message>
        <source>Nothing can be saved in "%1".</source>
        <translation>无法保存到“%1”。</translation>
    </message>
    <message>
        <source>"%1" has been changed elsewhere since it was opened here.</source>
        <translation>“%1”在此处打开后已在别处被更改。</translation>
    </message>
    <message>
        <source>To overwrite it loses what was changed there.</source>
        <translation>覆盖将丢失别处所做的更改。</translation>
    </message>
    <message>
        <source>Overwrite</source>
        <translation>覆盖</translation>
    </message>
    <message>
        <source>Save under another name</source>
        <translation>另存为其他名称</translation>
    </message>
    <message>
        <source>Save the changes to "%1"?</source>
        <translation>是否保存对“%1”的更改？</translation>
    </message>
    <message>
        <source>Presentation</source>
        <translation>演示文稿</translation>
    </message>
    <message>
        <source>Presentations</source>
        <translation>演示文稿</translation>
    </message>
    <message>
        <source>Pictures</source>
        <translation>图片</translation>
    </message>
    <message>
        <source>Insert Picture</source>
        <translation>插入图片</translation>
    </message>
    <message>
        <source>Saving</source>
        <translation>正在保存</translation>
    </message>
    <message>
        <source>Slide %1 of %2</source>
        <translation>第 %1 页，共 %2 页</translation>
    </message>
    <message>
        <source>Click to add notes</source>
        <translation>单击此处添加备注</translation>
    </message>
    <message>
        <source>Edit Notes</source>
        <translation>编辑备注</translation>
    </message>
    <message>
        <source>Move Slide</source>
        <translation>移动幻灯片</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>自定义</translation>
    </message>
    <message>
        <source>Name</source>
        <translation>名称</translation>
    </message>
    <message>
        <source>This name can't be used.</source>
        <translation>不能使用此名称。</translation>
    </message>
    <message>
        <source>There is a scheme "%1" already. Replace it?</source>
        <translation>已存在方案“%1”。是否替换？</translation>
    </message>
    <message>
        <source>The scheme can't be saved.</source>
        <translation>无法保存此方案。</translation>
    </message>
    <message>
        <source>Theme Colors</source>
        <translation>主题颜色</translation>
    </message>
    <message>
        <source>Theme Fonts</source>
        <translation>主题字体</translation>
    </message>
    <message>
        <source>Text 1</source>
        <translation>文字 1</translation>
    </message>
    <message>
        <source>Background 1</source>
        <translation>背景 1</translation>
    </message>
    <message>
        <source>Text 2</source>
        <translation>文字 2</translation>
    </message>
    <message>
        <source>Background 2</source>
        <translation>背景 2</translation>
    </message>
    <message>
        <source>Accent 1</source>
        <translation>着色 1</translation>
    </message>
    <message>
        <source>Accent 2</source>
        <translation>着色 2</translation>
    </message>
    <message>
        <source>Accent 3</source>
        <translation>着色 3</translation>
    </message>
    <message>
        <source>Accent 4</source>
        <translation>着色 4</translation>
    </message>
    <message>
        <source>Accent 5</source>
        <translation>着色 5</translation>
    </message>
    <message>
        <source>Accent 6</source>
        <translation>着色 6</translation>
    </message>
    <message>
        <source>Link</source>
        <translation>超链接</translation>
    </message>
    <message>
        <source>Followed Link</source>
        <translation>已访问的超链接</translation>
    </message>
    <message>
        <source>Lighter %1%</source>
        <translation>淡色 %1%</translation>
    </message>
    <message>
        <source>Darker %1%</source>
        <translation>深色 %1%</translation>
    </message>
    <message>
        <source>White</source>
        <translation>白色</translation>
    </message>
    <message>
        <source>Light Gray</source>
        <translation>浅灰</translation>
    </message>
    <message>
        <source>Gray</source>
        <translation>灰色</translation>
    </message>
    <message>
        <source>Dark Gray</source>
        <translation>深灰</translation>
    </message>
    <message>
        <source>Black</source>
        <translation>黑色</translation>
    </message>
    <message>
        <source>Dark Red</source>
        <translation>深红</translation>
    </message>
    <message>
        <source>Red</source>
        <translation>红色</translation>
    </message>
    <message>
        <source>Orange</source>
        <translation>橙色</translation>
    </message>
    <message>
        <source>Brown</source>
        <translation>棕色</translation>
    </message>
    <message>
        <source>Gold</source>
        <translation>金色</translation>
    </message>
    <message>
        <source>Yellow</source>
        <translation>黄色</translation>
    </message>
    <message>
        <source>Light Green</source>
        <translation>浅绿</translation>
    </message>
    <message>
        <source>Green</source>
        <translation>绿色</translation>
    </message>
    <message>
        <source>Turquoise</source>
        <translation>青绿</translation>
    </message>
    <message>
        <source>Light Blue</source>
        <translation>浅蓝</translation>
    </message>
    <message>
        <source>Blue</source>
        <translation>蓝色</translation>
    </message>
    <message>
        <source>Dark Blue</source>
        <translation>深蓝</translation>
    </message>
    <message>
        <source>Purple</source>
        <translation>紫色</translation>
    </message>
    <message>
        <source>Pink</source>
        <translation>粉红</translation>
    </message>
    <message>
        <source>Heading font, East Asian</source>
        <translation>标题字体（中文）</translation>
    </message>
    <message>
        <source>Heading font, Latin</source>
        <translation>标题字体（西文）</translation>
    </message>
    <message>
        <source>Body font, East Asian</source>
        <translation>正文字体（中文）</translation>
    </message>
    <message>
        <source>Body font, Latin</source>
        <translation>正文字体（西文）</translation>
    </message>
</context>
<context>
    <name>ovo_dguil</name>
    <message>
        <source>Cut</source>
        <translation>剪切</translation>
    </message>
    <message>
        <source>List Level</source>
        <translation>列表级别</translation>
    </message>
    <message>
        <source>Alignment</source>
        <translation>对齐方式</translation>
    </message>
    <message>
        <source>Bullets</source>
        <translation>项目符号</translation>
    </message>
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
    <message>
        <source>Order</source>
        <translation>调整叠放次序</translation>
    </message>
    <message>
        <source>Delete Object</source>
        <translation>删除对象</translation>
    </message>
    <message>
        <source>Paste</source>
        <translation>粘贴</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>复制一份</translation>
    </message>
    <message>
        <source>Group</source>
        <translation>组合</translation>
    </message>
    <message>
        <source>Ungroup</source>
        <translation>取消组合</translation>
    </message>
    <message>
        <source>Typing</source>
        <translation>键入</translation>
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
<context>
    <name>Presentation</name>
    <message>
        <source>Presentation%1</source>
        <translation>演示文稿%1</translation>
    </message>
    <message>
        <source>This is no presentation.</source>
        <translation>这不是演示文稿。</translation>
    </message>
    <message>
        <source>There is no file to save to.</source>
        <translation>没有可保存到的文件。</translation>
    </message>
</context>
<context>
    <name>Package</name>
    <message>
        <source>There is not enough memory to open the file.</source>
        <translation>内存不足，无法打开文件。</translation>
    </message>
    <message>
        <source>The file holds a document type declaration.</source>
        <translation>文件包含文档类型声明。</translation>
    </message>
    <message>
        <source>The file is nested too deeply.</source>
        <translation>文件嵌套过深。</translation>
    </message>
    <message>
        <source>The file holds a table that is too large.</source>
        <translation>文件包含过大的表格。</translation>
    </message>
    <message>
        <source>The file holds groups within groups that are too deep.</source>
        <translation>文件中的组合嵌套过深。</translation>
    </message>
    <message>
        <source>The file is no presentation.</source>
        <translation>文件不是演示文稿。</translation>
    </message>
    <message>
        <source>The file is damaged: its slides can&apos;t be found.</source>
        <translation>文件已损坏：找不到幻灯片。</translation>
    </message>
    <message>
        <source>The file holds a slide without a layout.</source>
        <translation>文件中有幻灯片缺少版式。</translation>
    </message>
    <message>
        <source>The file holds a layout without a master.</source>
        <translation>文件中有版式缺少母版。</translation>
    </message>
    <message>
        <source>The file refers to something outside itself.</source>
        <translation>文件引用了其外部的内容。</translation>
    </message>
    <message>
        <source>The file has an older format that can&apos;t be opened.</source>
        <translation>文件采用较旧的格式，无法打开。</translation>
    </message>
    <message>
        <source>The password is wrong.</source>
        <translation>密码错误。</translation>
    </message>
    <message>
        <source>The file is damaged or is no presentation.</source>
        <translation>文件已损坏或不是演示文稿。</translation>
    </message>
    <message>
        <source>The file can&apos;t be read or is no presentation.</source>
        <translation>无法读取文件，或文件不是演示文稿。</translation>
    </message>
    <message>
        <source>The file holds too many parts.</source>
        <translation>文件包含的部件过多。</translation>
    </message>
    <message>
        <source>The file is damaged.</source>
        <translation>文件已损坏。</translation>
    </message>
    <message>
        <source>The file holds a part with an unsafe name.</source>
        <translation>文件包含名称不安全的部件。</translation>
    </message>
    <message>
        <source>The file holds two parts with the same name.</source>
        <translation>文件包含两个同名部件。</translation>
    </message>
    <message>
        <source>The file is too large when unpacked.</source>
        <translation>文件解压后过大。</translation>
    </message>
    <message>
        <source>The file can&apos;t be read: %1</source>
        <translation>无法读取文件：%1</translation>
    </message>
    <message>
        <source>The file is too large.</source>
        <translation>文件过大。</translation>
    </message>
    <message>
        <source>The file can&apos;t be written: %1</source>
        <translation>无法写入文件：%1</translation>
    </message>
    <message>
        <source>The file can&apos;t be encrypted.</source>
        <translation>无法加密文件。</translation>
    </message>
    <message>
        <source>There is not enough memory to save the file.</source>
        <translation>内存不足，无法保存文件。</translation>
    </message>
    <message>
        <source>The file is damaged: %1 can&apos;t be read.</source>
        <translation>文件已损坏：无法读取 %1。</translation>
    </message>
    <message>
        <source>The file is damaged or encrypted in an unknown way.</source>
        <translation>文件已损坏，或以未知方式加密。</translation>
    </message>
</context>
<context>
    <name>ovo_theme</name>
    <message>
        <source>Citrus</source>
        <translation>柑橘</translation>
    </message>
    <message>
        <source>Coral</source>
        <translation>珊瑚</translation>
    </message>
    <message>
        <source>Dusk</source>
        <translation>黄昏</translation>
    </message>
    <message>
        <source>Ember</source>
        <translation>余烬</translation>
    </message>
    <message>
        <source>Fjord</source>
        <translation>峡湾</translation>
    </message>
    <message>
        <source>Graphite</source>
        <translation>石墨</translation>
    </message>
    <message>
        <source>Harbour</source>
        <translation>港湾</translation>
    </message>
    <message>
        <source>Meadow</source>
        <translation>草甸</translation>
    </message>
    <message>
        <source>Orchard</source>
        <translation>果园</translation>
    </message>
</context>
</TS>
