/** What says a theme without its name, whether the family has called it one thing or the other. */
const themeWords: [names: string[], words: RegExp][] = [
  [['宝宝', '育儿', '孩子'], /小宝|宝贝|喂奶|奶粉|辅食|尿不湿|幼儿园/],
  [['家人', '家庭'], /爸爸|妈妈|爷爷|奶奶|外公|外婆|姥姥|姥爷|全家|一家人/],
  [['美食', '吃喝'], /好吃|做饭|火锅|饺子|蛋糕|烧烤|大餐|下厨/],
  [['旅行', '旅游', '出行'], /旅行|旅游|出游|爬山|海边|露营|景点/],
  [['工作'], /上班|加班|开会|出差|同事|项目/],
  [['学习'], /读书|看书|上课|考试|复习|背单词/],
  [['运动', '健身'], /跑步|游泳|健身|瑜伽|打球|骑车|骑行/],
  [['健康'], /医院|体检|发烧|感冒|吃药|打针|疫苗/],
  [['宠物'], /小猫|猫咪|小狗|狗狗|遛狗/],
]

/** The word by which a text is about a theme without its name. */
export const otherWordFor = (theme: string, text: string) => themeWords.find(([names]) => names.includes(theme))?.[1].exec(text)?.[0]
