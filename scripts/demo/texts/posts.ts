import type { scenes } from '#app/platform/photos/sample-scenes.ts'

/** Everybody here is invented. */
export const strangers = {
  满: { name: '小满妈妈', phone: '13800138011', avatar: 'avatar_00001', city: '苏州', gender: 1, introduction: '一个两岁小朋友的饭搭子', wears: ['frame_flowers', 'bubble_hearts'] },
  树: { name: '阿树不高', phone: '13800138012', avatar: 'avatar_00002', city: '成都', gender: 0, introduction: '修表的，也修玩具', wears: ['corner_leaves'] },
  鱼: { name: '海边的鱼', phone: '13800138013', avatar: 'avatar_00004', city: '青岛', gender: 1, introduction: '每天去看一眼海', wears: ['frame_stars'] },
  橘: { name: '橘子汽水', phone: '13800138014', avatar: 'avatar_00006', city: '长沙', gender: 1, introduction: '', wears: ['frame_ears', 'corner_flowers'] },
  木: { name: '周末木匠', phone: '13800138015', avatar: 'avatar_00007', city: '杭州', gender: 0, introduction: '做了三把椅子，两把不晃', wears: ['frame_leaves', 'bubble_leaves'] },
  云: { name: '云朵收集员', phone: '13800138016', avatar: 'avatar_00009', city: '昆明', gender: 1, introduction: '抬头看天是免费的', wears: ['bubble_stars'] },
} as const

export type Stranger = keyof typeof strangers

export interface SampleComment {
  by: Stranger
  say: string
  replies?: { by: Stranger; say: string }[]
}

interface SamplePost {
  by: Stranger
  say: string
  pictures: (keyof typeof scenes)[]
  lovedBy?: Stranger[]
  comments?: SampleComment[]
}

/** The oldest first. */
export const samplePosts: SamplePost[] = [
  {
    by: '云',
    say: '今天收集到一朵像水壶的云，壶嘴朝东。',
    pictures: ['mountains'],
    lovedBy: ['满', '鱼'],
  },
  {
    by: '木',
    say: '第四把椅子完工。坐上去之前，请先和它商量一下。',
    pictures: ['coffee', 'blocks'],
    lovedBy: ['树'],
    comments: [{ by: '树', say: '垫片找我要，我这里最多的就是垫片。', replies: [{ by: '木', say: '下周带椅子上门道谢。' }] }],
  },
  {
    by: '满',
    say: '#第一次自己吃面# 一碗进了肚子，一碗在头发里。',
    pictures: ['noodles', 'baby'],
    lovedBy: ['树', '鱼', '橘', '木', '云'],
    comments: [
      {
        by: '橘',
        say: '头发里的那碗最香。',
        replies: [
          { by: '满', say: '洗了三遍还有葱味。' },
          { by: '橘', say: '那就再添一勺醋。' },
          { by: '云', say: '建议保留，天然发型。' },
          { by: '满', say: '你们都别来我家吃饭了。' },
        ],
      },
      { by: '鱼', say: '我家这个阶段用的是浴缸当餐桌。' },
    ],
  },
  { by: '鱼', say: '退潮的时候海会小声说话，要蹲下来才听得见。', pictures: ['sea'], lovedBy: ['云'] },
  {
    by: '橘',
    say: '换了工作，第一天谁也不认识。中午一个人吃饭，给自己加了一个鸡腿。',
    pictures: ['dumplings'],
    lovedBy: ['满', '树', '木'],
    comments: [
      { by: '木', say: '第二天加两个。' },
      { by: '满', say: '抱抱，过一周就有人和你抢鸡腿了。', replies: [{ by: '橘', say: '那我先把鸡腿藏好。' }] },
    ],
  },
  { by: '树', say: '修好了一只走了四十年的闹钟。主人说，它比家里谁都准时。', pictures: ['night'], lovedBy: ['云', '橘'] },
  { by: '云', say: '下雨天不收集云，改收集伞。今天一共十七把，黄色的最多。', pictures: ['rain', 'lake', 'park'] },
  {
    by: '满',
    say: '睡前故事讲到一半，讲故事的人先睡着了。醒来发现被子盖在我身上。',
    pictures: ['night', 'baby', 'blocks', 'balloons'],
    lovedBy: ['树', '鱼'],
    comments: [{ by: '树', say: '他长大了一点点。' }],
  },
  { by: '木', say: '阳台的番茄红了一颗，全家开会讨论谁吃。', pictures: ['flowers'], comments: [{ by: '鱼', say: '讨论结果呢？' }] },
  { by: '鱼', say: '今天没有去看海，海来梦里看我了。', pictures: ['sea', 'lake'], lovedBy: ['满', '云', '木'] },
  { by: '橘', say: '楼下的猫今天第一次让我摸，三秒。', pictures: ['cat'], lovedBy: ['满', '树', '鱼', '云'] },
  {
    by: '树',
    say: '给女儿的生日做了一座小灯塔，灯会亮，就是亮得有点随心所欲。',
    pictures: ['cake', 'balloons'],
    lovedBy: ['木'],
    comments: [{ by: '鱼', say: '真的灯塔也有雾天。', replies: [{ by: '树', say: '这句话我要写在底座上。' }] }],
  },
]
