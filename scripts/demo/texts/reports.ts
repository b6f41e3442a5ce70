/** What was read from pictures of papers, and what was written beside them. */
export const reports = [
  {
    say: '体检报告出来了，拍下来存着，体重59公斤',
    theme: '体检报告',
    classify: '健康',
    document: '| 项目 | 结果 |\n| --- | --- |\n| 血压 | 112/74 |\n| 血糖 | 4.9 |\n\n**正常**，半年后复查。',
  },
  {
    say: '查了视力，散步2公里回家',
    theme: '视力检查',
    classify: '健康',
    document: '- 左眼：**5.0**\n- 右眼：**4.9**\n\n少看手机，多看远处。',
  },
]
