/*
 * Holds the texts that present the three storage modes, in the fixed order local, smart, cloud.
 * `options` carries the full presentation of each mode, and `nameOf` looks up just the short name
 * for places that mention a mode in passing.
 */
import { StorageMode } from '#app/data/record/storage-mode.ts'

interface StorageOption {
  mode: StorageMode
  /** As other pages call it. */
  name: string
  icon: string
  title: string
  subtitle: string
  /**
   * The line breaks and bullets of the template literals are part of the text.
   */
  description: string
  features: string[]
}

/** What the user is promised; `storage-mode.ts` keeps it. */
export const options: StorageOption[] = [
  {
    mode: StorageMode.local,
    name: '本地存储',
    icon: '📱',
    title: '本地存储模式',
    subtitle: '简单安全的选择，完全隐私保护',
    description: `宝子，如果你很在意隐私，这个模式最适合你啦！所有数据只保存在你的手机里，不会上传到任何地方，就像你的秘密日记本一样安全。不过要注意，清除App缓存会导致照片信息丢失哦，建议定期导出备份你的数据～

❗️温馨提示：
• 清除缓存会导致已保存的照片信息丢失
• 建议定期导出文字和照片进行备份
• 卸载App会导致所有数据丢失`,
    features: ['数据完全保存在手机里', '支持导出文字和图片备份', '无需担心隐私泄露', '不需要联网也能用', '建议定期备份数据'],
  },
  {
    mode: StorageMode.smart,
    name: '智能分析',
    icon: '🤖',
    title: '智能分析模式',
    subtitle: '让AI帮你整理生活点滴',
    description: `想要体验AI的智能分类，又担心数据安全？这个模式最懂你！AI只会分析你的内容，不会保存原始数据。不过要记得，清除缓存会让照片信息消失，所以建议你定期把喜欢的照片和文字导出保存哦～

❗️温馨提示：
• 清除缓存会导致已保存的照片信息丢失
• AI分析不会保存原始数据
• 卸载App会导致所有数据丢失
• 建议经常导出重要的照片和文字`,
    features: ['本地安全存储数据', 'AI智能整理生活记录', '支持导出文字和照片', '原始数据不会上传', '建议定期备份数据'],
  },
  {
    mode: StorageMode.cloud,
    name: '云同步',
    icon: '☁️',
    title: '云同步模式',
    subtitle: '一键多端同步，打造精美相册',
    description: `送给爱美的你！这是最省心的选择，所有数据都会自动同步到云端，就算清除缓存或者换手机也不用担心数据丢失。支持制作精美相册，多种模板随心选择，让你的回忆既安全又好看～

✨贴心功能：
• 自动同步，永不丢失
• 支持多种精美相册模板
• 可以导出PDF/JPG格式相册
• 随时随地查看你的回忆`,
    features: ['多设备实时同步', '支持精美PDF导出', '丰富的相册模板', '智能分类整理', '云端安全保护'],
  },
]

/**
 * The `!` holds only while each mode passed in has an entry above; one without would throw here.
 * `tellMode` puts “模式” after the result, so a name goes without it: cloud gives “云同步”, shown as
 * “云同步模式”.
 */
export const nameOf = (mode: StorageMode) => options.find((option) => option.mode === mode)!.name
