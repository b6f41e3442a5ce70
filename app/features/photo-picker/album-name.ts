/*
 * Gives an album the name to show, in Chinese where the table has one. The lookup ignores case, so
 * `Camera` becomes `相机`.
 */
import type { PermissionStatus } from '#app/platform/permissions.ts'
import type { Album } from '#app/platform/photo-library.ts'

/** What phones call their albums, in small letters. */
const names: Record<string, string> = {
  recents: '最近',
  recent: '最近',
  'all photos': '所有照片',
  camera: '相机',
  screenshot: '截屏',
  pictures: '图片',
  dcim: '相机',
  'live photos': '实况照片',
  portrait: '人像',
  'slow-mo': '慢动作',
  timelapse: '延时',
  burst: '连拍',
  weixin: '微信',
  animated: '动图',
  selfies: '自拍',
  favorites: '收藏',
  screenshots: '屏幕截图',
  videos: '视频',
  'slo-mo': '慢动作',
  panoramas: '全景',
  hdr: 'HDR',
  'recently added': '最近添加',
  'recently deleted': '最近删除',
  imports: '导入',
  exports: '导出',
  'camera roll': '相机胶卷',
  'my photo stream': '我的照片流',
  'photo stream': '拍照录像',
  family: '家庭',
  'personal collection': '个人收藏',
  'creation date': '创建日期',
  places: '地点',
  events: '事件',
  'objects & scenes': '物体和场景',
}

/**
 * The small letters serve the lookup alone: a name that the table lacks, such as `Trip`, comes
 * back as the phone wrote it.
 */
export const albumName = ({ id, name }: Album, access: PermissionStatus) =>
  id === '' && access === 'limited' ? '可访问的资源' : (names[name.toLowerCase()] ?? name)
