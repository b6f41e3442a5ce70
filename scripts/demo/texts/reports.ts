/** What was read from pictures of papers. */
export const reports = [
  {
    theme: '体检报告',
    classify: '健康',
    document: '| 项目 | 结果 |\n| --- | --- |\n| 血压 | 112/74 |\n| 血糖 | 4.9 |\n\n**正常**，半年后复查。',
  },
  { theme: '视力检查', classify: '健康', document: '- 左眼：**5.0**\n- 右眼：**4.9**\n\n少看手机，多看远处。' },
]
