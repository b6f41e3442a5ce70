/**
 * Holds default contents for two kinds of message, keyed by their response names: an upgrade
 * notice with three picture pages, and an unread message with Markdown in its text. The helper
 * turns a picture's name into its path, so 'diary_yeye' becomes /assets/duskleaf/diary_yeye.svg.
 */
const page = (image: string, title: string, description: string) => ({ image: `/assets/duskleaf/${image}.svg`, title, description })

/** What a message says when whoever orders it says nothing. */
export const examples: Record<string, object> = {
  RespUpgradeTips: {
    is_show_tips: true,
    is_force_upgrade: false,
    title: '叶叶又学会了新本领',
    future: [
      page('diary_yeye', '写下每一天', '一句话、一张照片，叶叶都会好好收着'),
      page('gallery_review', '照片里的日子', '翻翻相册，叶叶陪你想起那些天'),
      page('phone_yeye', '和叶叶打电话', '不想打字的时候，说给叶叶听'),
    ],
  },
  ResponseUnreadMessage: {
    msg_type: 'system',
    title: '**心空**里来了新邻居',
    content: '写下此刻，遇见懂你的人。\n\n- 说话温柔一点\n- 不认识的人，也可以说声你好',
  },
}
