/*
 * Maps route names to pages that consist of a view alone, without a controller. Each entry is a
 * function that makes the definition when it is called, and the view is imported later still.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

/**
 * Serves two routes, so `/home/pelloqAccounting` opens a page with the name `/accounting`, too.
 */
const accounting = async () => definePage({ name: '/accounting', view: () => import('./AccountingView.vue') })

/**
 * Key and page name may differ, as with `menstruation-manage`, whose key has the longer path.
 */
export const pages: NamedPages = {
  '/home/voice-home': async () => definePage({ name: '/home/voice-home', view: () => import('./VoiceHomeView.vue') }),
  '/home/discover': async () => definePage({ name: '/home/discover', view: () => import('./DiscoverView.vue') }),
  '/home/postprofile': async () => definePage({ name: '/home/postprofile', view: () => import('./PostProfileView.vue') }),
  '/home/menstruation/menstruation-manage': async () =>
    definePage({ name: 'menstruation-manage', view: () => import('./MenstruationManageView.vue') }),
  '/desktop-home': async () => definePage({ name: '/desktop-home', view: () => import('./DesktopHomeView.vue') }),
  '/family': async () => definePage({ name: '/family', view: () => import('./FamilyView.vue') }),
  '/search': async () => definePage({ name: '/search', view: () => import('./SearchView.vue') }),
  '/topic': async () => definePage({ name: '/topic', view: () => import('./TopicView.vue') }),
  '/accounting': accounting,
  '/home/pelloqAccounting': accounting,
}
