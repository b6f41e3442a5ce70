/**
 * Lists the icons and words that explain the idea of item stories, and then what can be done with
 * them; each row has the same three fields.
 */
export const concepts = [
  { icon: 'card_giftcard', title: '留住珍贵回忆', text: '记录礼物和纪念品背后的故事与情感，让回忆常驻' },
  { icon: 'collections', title: '建立情感连接', text: '通过物品，建立与人、与事、与过去的情感纽带' },
  { icon: 'psychology', title: '探索生活意义', text: '从物品的历程中，发现生活的意义与自我的成长' },
]

export const features = [
  { icon: 'photo_camera', title: '拍照添加', text: '拍摄物品照片，直观地展示它的样子' },
  { icon: 'edit', title: '撰写故事', text: '记录物品的来源、意义和与之相关的记忆' },
  { icon: 'local_offer', title: '情感标签', text: '用标签归类物品，表达它对你的情感价值' },
  { icon: 'qr_code_scanner', title: '扫码快速找回', text: '为重要物品创建标签，扫一扫即可查看故事' },
  { icon: 'mic', title: '语音记录', text: '用你的声音讲述物品背后的故事与感受' },
]
