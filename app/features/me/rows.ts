/*
 * Describes the rows of a tab as data, in titled sections, so that a view has only to draw them
 * and call what they hold. Opening a row calls its `open` with the page's controller. Some rows
 * use it to go to another path; others leave it aside and show a sheet, an agreement, the market
 * or the sharing of the app.
 */
import { toUserAgreementView, UserAgreementType } from '#app/features/agreements/index.ts'
import { openMarket } from '#app/features/self-update/index.ts'
import { assets, type Asset } from '#app/kit/assets.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import type { ProfileController } from './profile-controller.ts'
import { shareApp } from './share-app.ts'

interface Row {
  title: string
  subtitle?: string
  icon: string | Asset
  /**
   * A function and not a value, so that the answer is worked out when somebody asks and not when
   * this module loads.
   */
  hasNews?: () => boolean
  /**
   * The page is handed in because the rows are made once, before there is a controller. `shareApp`
   * takes no parameter and can stand here as it is.
   */
  open: (page: ProfileController) => unknown
}

const { duskleaf, profile } = assets

/**
 * Defined once and used for each opening; the view's code is imported only when the sheet needs
 * it.
 */
const aboutSheet = definePage({ name: 'about', view: () => import('./about/AboutApp.vue') })

/** What the tab leads to. */
export const sections: { title: string; rows: Row[] }[] = [
  {
    title: '功能中心',
    rows: [
      {
        title: '个人设置',
        subtitle: '修改个人信息、账号安全等',
        icon: 'person',
        open: (page) => page.openOwn('/home/profile/profile-settings'),
      },
      {
        title: '通用设置',
        subtitle: 'AI功能、记录方式、界面风格等',
        icon: duskleaf.icon_settings,
        open: (page) => page.open('/home/profile/general-settings'),
      },
      {
        title: '隐私与安全',
        subtitle: '锁屏、隐藏内容、数据加密等',
        icon: profile.icon_fingerprint_unlock,
        open: (page) => page.openOwn('/home/profile/privacy-security'),
      },
      {
        title: '主题与风格',
        subtitle: '外观、颜色、声音等个性化设置',
        icon: duskleaf.icon_color_lens,
        open: (page) => page.openOwn('/home/profile/appearance'),
      },
      {
        title: '数据管理',
        subtitle: '备份、导出、清除缓存等',
        icon: 'backpack',
        open: (page) => page.open('/home/profile/data-management'),
      },
      { title: '记录工具', icon: 'edit_calendar', open: (page) => page.open('/home/menstruation') },
    ],
  },
  {
    title: '支持叶叶',
    rows: [
      {
        title: '点赞叶叶',
        subtitle: '给予我们好评！ 你的每一份支持都是我们前行的动力！',
        icon: profile.icon_like_pelloq,
        open: openMarket,
      },
      {
        title: '让朋友们也来试试',
        subtitle: '分享给你的朋友，让他们也来试试这个APP！',
        icon: profile.icon_invite_friends,
        open: shareApp,
      },
    ],
  },
  {
    title: '关于我们',
    rows: [
      {
        title: '联系我们',
        icon: profile.icon_contact_us,
        // Reads the session at the moment of the call, so a version that is found later shows as
        // well.
        hasNews: () => UserSession.instance.hasNewVersion,
        open: () => showPlatformModalBottomSheet(aboutSheet),
      },
      {
        title: '隐私政策',
        icon: profile.icon_privacy_policy,
        // Wrapped, so that the kind of agreement is passed on and not the page.
        open: () => toUserAgreementView(UserAgreementType.privacy_policy),
      },
      {
        title: '用户协议',
        icon: profile.icon_user_agreement,
        open: () => toUserAgreementView(UserAgreementType.agreement),
      },
    ],
  },
]
