/*
 * Holds the invented people of the community and what they post, comment and reply, as plain data
 * without any functions. People are named by the one-character keys of strangers, and the types
 * are derived from those keys, so the compiler finds a post whose author or admirer does not
 * exist. Some texts build on earlier ones: the cat lets itself be touched for three seconds in one
 * post and for five in a later one, and a comment there mentions both. Keep such pairs in order
 * when posts are moved.
 */
import type { scenes } from '#app/platform/photos/sample-scenes.ts'

/** Everybody here is invented. */
export const strangers = {
  满: { name: '小满妈妈', phone: '13800138011', avatar: 'avatar_00001', city: '苏州', gender: 1, introduction: '一个两岁小朋友的饭搭子', wears: ['frame_flowers', 'bubble_hearts'] },
  树: { name: '阿树不高', phone: '13800138012', avatar: 'avatar_00002', city: '成都', gender: 0, introduction: '修表的，也修玩具', wears: ['corner_leaves'] },
  鱼: { name: '海边的鱼', phone: '13800138013', avatar: 'avatar_00004', city: '青岛', gender: 1, introduction: '每天去看一眼海', wears: ['frame_stars'] },
  橘: { name: '橘子汽水', phone: '13800138014', avatar: 'avatar_00006', city: '长沙', gender: 1, introduction: '', wears: ['frame_ears', 'corner_flowers'] },
  木: { name: '周末木匠', phone: '13800138015', avatar: 'avatar_00007', city: '杭州', gender: 0, introduction: '做了三把椅子，两把不晃', wears: ['frame_leaves', 'bubble_leaves'] },
  云: { name: '云朵收集员', phone: '13800138016', avatar: 'avatar_00009', city: '昆明', gender: 1, introduction: '抬头看天是免费的', wears: ['bubble_stars'] },
  灯: { name: '灯塔邮局', phone: '13800138017', avatar: 'avatar_00010', city: '厦门', gender: 0, introduction: '替人寄慢一点的信', wears: ['frame_stars', 'corner_leaves'] },
  糖: { name: '半颗糖', phone: '13800138018', avatar: 'avatar_00012', city: '哈尔滨', gender: 1, introduction: '护士，夜班，爱吃甜的', wears: ['frame_hearts'] },
} as const

/**
 * Follows the keys of strangers by itself: a new entry there can speak at once, and removing one
 * makes the compiler point at each post, comment or love that still names it. This works because
 * of the satisfied literal keys, not the display names, which may change freely.
 */
export type Stranger = keyof typeof strangers

/** They, or the mother of the demo's family. */
export type Speaker = Stranger | 'mother'

/**
 * The import is for types only, so the scenes themselves are not loaded at run time. A scene that
 * is renamed there has to be renamed in the posts too, or they no longer compile.
 */
type Scene = keyof typeof scenes

/**
 * The common part of posts, comments and replies. A field added here becomes possible on all
 * three.
 */
export interface Words {
  /**
   * Since 'mother' is not a key of strangers, a lookup there needs that case split off first. She
   * writes one post, one comment and one reply in the samples.
   */
  by: Speaker
  /**
   * A topic stands between two # signs, as in #第一次自己吃面#, unlike the diary's hash tags, which have
   * only the leading one.
   */
  say: string
  /**
   * Each sample post has one to four pictures. Among the comments only two have one, and no reply
   * does, so code that reads them must cope with undefined.
   */
  pictures?: Scene[]
}

/**
 * Adds replies to the common part, and with them the only level of nesting below a comment.
 */
export interface SampleComment extends Words {
  /**
   * Plain Words, so a reply cannot have replies of its own. A longer talk is one flat list in the
   * order of speaking: under the noodles, 满, 橘, 云 and 满 again take turns. Nothing in a reply says
   * which of the earlier ones it answers.
   */
  replies?: Words[]
}

/**
 * Only author and text are required. Channel, loves and comments may each be missing, and the
 * samples make use of that, so a missing list has to be read as an empty one.
 */
export interface SamplePost extends Words {
  /** Without one it is a post as the app makes it. */
  channel?: number
  /**
   * In the samples nobody loves a post of their own and no name comes twice in a list. Seven names
   * is therefore the most that strangers can give, as on the birthday post. The type would allow
   * the mother too, but she is in none of the lists.
   */
  lovedBy?: Speaker[]
  /**
   * In the order of speaking. An author answers in the replies of a comment and does not open a
   * comment under their own post.
   */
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
  {
    by: '糖',
    say: '夜班下班，早餐摊的阿姨已经认得我了，多给了半勺糖。',
    pictures: ['coffee'],
    lovedBy: ['灯', '满', '橘'],
    comments: [
      { by: '灯', say: '辛苦了，回家拉好窗帘。', replies: [{ by: '糖', say: '拉好了，猫在窗帘里面。' }] },
      { by: '满', say: '给我家打针的护士也爱笑，谢谢你们。' },
    ],
  },
  { by: '灯', say: '今天寄出一封信，收信人写的是“十年后的我”。邮票贴了三张，怕路远。', pictures: ['sea', 'night'], lovedBy: ['云', '鱼'] },
  {
    by: '木',
    say: '给邻居家的狗做了个窝，狗不睡，邻居家的猫睡了。',
    pictures: ['cat', 'park'],
    channel: 3,
    lovedBy: ['橘', '糖'],
    comments: [{ by: '橘', say: '猫：量身定做。', pictures: ['cat'] }],
  },
  {
    by: '满',
    say: '他问我，月亮为什么跟着我们的车。我说因为它也想回家。他说，那我们开慢一点。',
    pictures: ['night'],
    channel: 2,
    lovedBy: ['树', '鱼', '橘', '木', '云', '灯', '糖'],
    comments: [
      { by: '灯', say: '这句话我想抄下来寄给一个人。', replies: [{ by: '满', say: '寄吧，他说版权费是一颗草莓。' }] },
      { by: '糖', say: '看完在休息室偷偷擦眼睛。' },
      { by: 'mother', say: '我家那个还只会指月亮。', replies: [{ by: '满', say: '指着指着，就会问了。' }] },
      { by: '树', say: '小诗人。' },
    ],
  },
  {
    by: 'mother',
    say: '团团今天第一次对着镜子挥手，镜子里的团团也很有礼貌。',
    pictures: ['baby', 'flowers'],
    lovedBy: ['满', '树', '糖'],
    comments: [
      { by: '满', say: '两个小朋友都好乖。', replies: [{ by: 'mother', say: '就是另一个不肯出来吃饭。' }, { by: '满', say: '那只好多盛一碗。' }] },
      { by: '糖', say: '想看它们击掌！' },
    ],
  },
  { by: '云', say: '傍晚的云排成一排，像在等公交车。', pictures: ['lake', 'mountains'], lovedBy: ['灯'] },
  { by: '橘', say: '第一次一个人换灯泡。灯亮的时候，我给自己鼓了掌。', pictures: ['night', 'coffee'], lovedBy: ['木', '树', '糖'] },
  {
    by: '树',
    say: '包饺子，女儿负责在每一个上面按一个小坑，说这是饺子的酒窝。',
    pictures: ['dumplings', 'cake'],
    channel: 2,
    lovedBy: ['满', '云'],
    comments: [{ by: '满', say: '有酒窝的饺子更好吃。' }],
  },
  { by: '鱼', say: '捡到一块被海磨圆的玻璃，绿色的，像糖。没有吃。', pictures: ['sea'], lovedBy: ['糖'], comments: [{ by: '糖', say: '还好没有吃。' }] },
  {
    by: '灯',
    say: '下雨，没有人来寄信。把去年没寄出去的明信片整理了一遍，发现有一张是写给我的。',
    pictures: ['rain', 'coffee', 'flowers'],
    lovedBy: ['云', '满', '鱼', '橘'],
  },
  { by: '糖', say: '下雪了。急诊门口有人堆了个小雪人，还给它戴了口罩。', pictures: ['snow'], lovedBy: ['灯', '满', '树', '木'] },
  {
    by: '木',
    say: '刨花的味道，是我心里排名第二的香味。第一名是饭好了。',
    pictures: ['noodles'],
    channel: 3,
    comments: [{ by: '云', say: '第三名是晒过的被子。', replies: [{ by: '木', say: '同意，颁奖。' }] }],
  },
  { by: '云', say: '今天的天空没有云，放假一天。', pictures: ['mountains', 'flowers'], lovedBy: ['橘'] },
  {
    by: '橘',
    say: '和妈妈视频，她把手机拿反了，我和天花板聊了二十分钟。',
    pictures: ['flowers'],
    lovedBy: ['满', '糖', '灯'],
    comments: [{ by: '满', say: '天花板也想你了。' }, { by: '灯', say: '下次寄信吧，不会拿反。' }],
  },
  {
    by: '满',
    say: '积木搭到第九层倒了。他看了看，说：它累了。',
    pictures: ['blocks'],
    channel: 2,
    lovedBy: ['木', '树'],
  },
  { by: '树', say: '钟表店今天停了五分钟的电，所有的钟都没有停。忽然觉得有点感动。', pictures: ['night'], lovedBy: ['云', '灯', '鱼'] },
  { by: '鱼', say: '带了一瓶海水回家，放在窗台上。它安静得不像海。', pictures: ['sea', 'flowers', 'lake'] },
  {
    by: '糖',
    say: '给自己过生日：一块蛋糕，两支蜡烛，一支给去年的我。',
    pictures: ['cake', 'balloons'],
    lovedBy: ['满', '树', '鱼', '橘', '木', '云', '灯'],
    comments: [
      { by: '满', say: '生日快乐！' },
      { by: '树', say: '生日快乐，祝不加班。' },
      { by: '鱼', say: '生日快乐，海也这么说。' },
      { by: '橘', say: '生日快乐，蛋糕分我半颗糖那么大就行。' },
      { by: '木', say: '生日快乐，送你一把不晃的椅子。', replies: [{ by: '糖', say: '真的不晃吗？' }, { by: '木', say: '这把不晃。' }, { by: '树', say: '我作证，垫片是我给的。' }] },
      { by: '云', say: '生日快乐，今天的云像帽子。', pictures: ['mountains'] },
      { by: '灯', say: '生日快乐，贺卡在路上，慢慢走。' },
    ],
  },
  { by: '灯', say: '有人问，慢信有什么好。我说，写的时候，你会多想一遍那个人。', pictures: ['coffee', 'lake'], lovedBy: ['糖', '云'] },
  { by: '木', say: '陪爸爸去公园下棋。他输了，说是因为我坐在旁边；赢了，也说是因为我坐在旁边。', pictures: ['park'], lovedBy: ['满', '橘'] },
  { by: '云', say: '在山顶等日出，等来一场雾。雾里大家都在笑。', pictures: ['mountains', 'rain'], lovedBy: ['鱼', '灯'] },
  {
    by: '橘',
    say: '#今天的小确幸# 地铁上有位子，奶茶第二杯半价，猫让我摸了五秒。',
    pictures: ['cat', 'coffee'],
    lovedBy: ['糖', '树'],
    comments: [{ by: '糖', say: '从三秒到五秒，进步很大！' }],
  },
  {
    by: '满',
    say: '雨停了，他踩了十一个水坑，一个都没有漏。鞋子在阳台上开会。',
    pictures: ['rain', 'park', 'baby'],
    lovedBy: ['云', '鱼', '木'],
    comments: [{ by: '云', say: '会议主题：谁先干。', replies: [{ by: '满', say: '左脚赢了。' }] }],
  },
  { by: '鱼', say: '早上的海是灰色的，中午是蓝色的，晚上是听得见的。', pictures: ['sea', 'lake', 'night'], lovedBy: ['灯', '糖', '橘'] },
]
