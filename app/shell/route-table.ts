/*
 * Lists the names by which pages can be opened, with the options of each and the types of its
 * argument and answer. The table holds no pages: `openRoutes` copies each entry, adds the `page`
 * that a feature has for it, and hands everything to `setRoutes`. A name for which no feature has
 * a page goes there as it stands. The table also serves the compiler, because its type is merged
 * into the navigation kit's `RouteTypes` below. The imports are types only, so knowing all the
 * names loads no feature's code.
 */
import type { JsonMap } from '#app/base/json.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import type { DbChatSession } from '#app/data/chat/db-chat-session.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import type { LiveChatArguments } from '#app/features/chat/index.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import type { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import type { ChangeProfileType } from '#app/features/login/index.ts'
import type { Choosing, NewCalendar } from '#app/features/calendar-profile/index.ts'
import type { CountdownDays } from '#app/features/countdown/index.ts'
import type { TextEditorArguments } from '#app/features/notes/index.ts'
import type { SettingsArguments } from '#app/features/profile/index.ts'
import type { PromptChat } from '#app/features/prompt-library/index.ts'
import type { Scanning } from '#app/features/scanner/index.ts'
import type { TopicEditing } from '#app/features/topics/index.ts'
import type { WebParam } from '#app/features/web-view/index.ts'
import type { Route } from '#app/kit/navigation/routes.ts'

/**
 * A live chat may be opened with arguments or without, hence the `undefined`; no answer is
 * declared. Three names share this type, among them '/home/live-chat' and
 * '/home/big-event/live-chat', so a change here reaches the callers of all three.
 */
type LiveChat = Route<LiveChatArguments | undefined>
/**
 * Takes no argument and answers with a chat session. Six names share it, so whoever opens one of
 * these lists gets the same type of answer, whichever name was used.
 */
type SessionList = Route<undefined, DbChatSession>

/**
 * Every page that is reached by its name. A feature adds the pages themselves in its `routes.ts`;
 * a name without a page tells the user that it isn't open yet. One that takes an argument or answers
 * says so: `{ … } as Route<Argument, Answer>`.
 */
export const routeTable = {
  '/guide': { backSwipe: false },
  '/scanner': {} as Route<Scanning | undefined, DbCalendarUserIndex>,
  '/sms-login': {},
  '/login/change-profile': {} as Route<ChangeProfileType | undefined>,
  '/home': { initial: '/home/big-event' },
  '/home/babyHome': { motion: 'none' },
  '/home/babyHome/cloudPhoto': {},
  '/home/duskLeafPostHome': { outlet: '/home', motion: 'none' },
  '/home/live-chat': { motion: 'none' } as LiveChat,
  '/home/live-chat/session-list': {} as SessionList,
  '/home/dusk-leaf-notes': { outlet: '/home', motion: 'none' } as Route<ThemesTemplate | undefined>,
  '/home/dusk-leaf-notes/topic-create': {} as Route<TopicEditing | undefined, DbTags>,
  '/home/dusk-leaf-notes/topic-list': {},
  '/home/dusk-leaf-notes/topic-list/topic-detail': {} as Route<TopicEditing | undefined, DbTags>,
  '/home/big-event': { outlet: '/home', motion: 'none' },
  '/home/big-event/qa': { motion: 'reveal', backSwipe: false },
  '/home/big-event/qa/session-list': {} as SessionList,
  '/home/big-event/qa/session-list/live-chat': {} as LiveChat,
  '/home/big-event/live-chat': {} as LiveChat,
  '/home/big-event/live-chat/session-list': {} as SessionList,
  '/home/pregnant': { motion: 'none' },
  '/home/pregnant/fetal-movement-counting': {},
  '/home/pregnant/fetal-movement-counting/instructions-fetal-movements': {},
  '/home/pregnant/estimated-fetal-weight': {},
  '/home/pregnant/uterine-contraction-record': {},
  '/home/birthday-record': { motion: 'none' },
  '/home/menstruation': {},
  '/home/menstruation/calendar-task': {} as Route<string | undefined>,
  '/home/menstruation/countdown-days': {} as Route<CountdownDays | undefined>,
  '/home/menstruation/notes': {},
  '/home/menstruation/menstruation-form': { backSwipe: false },
  '/home/menstruation/menstruation-apps': {},
  '/home/menstruation/menstruation-settings': { props: { isSettings: true } } as Route<DbApps>,
  '/home/menstruation/menstruation-add': {},
  '/home/menstruation/menstruation-help-cycle': {},
  '/home/menstruation/menstruation-remind': {} as Route<DbApps>,
  '/home/menstruation/record-display-setting': {},
  '/home/menstruation/menstruation-record': {},
  '/home/menstruation/calendar-record': {},
  '/home/menstruation/calendar-record-statistics': {} as Route<DbApps>,
  '/home/menstruation/calendar-create': {} as Route<Choosing | undefined, DbCalendarUserIndex>,
  '/home/menstruation/calendar-baby-edit': {} as Route<NewCalendar | undefined, DbCalendarUserIndex>,
  '/home/chat-prompt': {},
  '/home/chat-prompt/chat': {} as Route<PromptChat | undefined>,
  '/home/profile': { outlet: '/home', motion: 'none' },
  '/home/profile/profile-settings': {} as Route<SettingsArguments | undefined>,
  '/home/profile/general-settings': {},
  '/home/profile/privacy-security': {},
  '/home/profile/appearance': {},
  '/home/profile/data-management': {},
  '/home/profile/user-agreement': {},
  '/webview': {} as Route<WebParam | undefined>,
  '/text-editor': {} as Route<TextEditorArguments | JsonMap | undefined, TextEditorArguments>,
  '/video-introduction': {},
  '/baby-growth-curve': { backSwipe: false },

  // No tap leads to these; the server's catalogue, tests and the developers' page can open them all the same.
  '/': {},
  '/initroduction': {},
  '/login': {},
  '/login/change-profile/notification': {},
  '/login/forget-password': {},
  '/home/pelloqSessionList': {} as SessionList,
  '/home/pelloqAccounting': {},
  '/home/pelloqMenstruation': {},
  '/home/live-chat/live-session-list': {} as SessionList,
  '/home/pelloqTask': {} as Route<string | undefined>,
  '/home/pelloqTask/pelloqTaskDetail': { allowDuplicates: true } as Route<DbCalendarEvent>,
  '/home/pelloqNotes': {},
  '/home/voice-home': { motion: 'none' },
  '/home/big-event/web-borwser': {} as Route<WebParam | undefined>,
  '/home/big-event/pelloqYearCalendar': {},
  '/home/discover': { motion: 'none' },
  '/home/calendar-task-detail': { allowDuplicates: true } as Route<DbCalendarEvent>,
  '/home/menstruation/big-event': {},
  '/home/menstruation/calendar-task/calendar-task-detail': { allowDuplicates: true } as Route<DbCalendarEvent>,
  '/home/menstruation/menstruation-users': {},
  '/home/menstruation/menstruation-manage': {},
  '/home/menstruation/menstruation-summary': {},
  '/home/menstruation/calendar-record-totalstatistics': {},
  '/home/dashboard': {},
  '/home/dashboard/post/new-post': { motion: 'rise' } as Route<undefined, PostModel>,
  '/home/postprofile': {},
  '/home/profile/web-borwser': {} as Route<WebParam | undefined>,
  '/tindra-test': {},
  '/samples': {},
  '/desktop-home': {},
  '/search': {},
  '/family': {},
  '/qrlogin': {},
  '/nimbra-welcome': {},
  '/accounting': {},
  '/session-list': {} as SessionList,
  '/create-record': {},
  '/local-auth': {},
  '/topic': {},
} satisfies Record<string, Route>

/**
 * Taken from the value itself, so a new entry above is known to the compiler without a second
 * list. This works because the table ends in `satisfies` and has no type annotation: annotated as
 * `Record<string, Route>`, its keys would widen to `string`, and each entry's own argument and
 * answer would be lost. The alias is needed because an interface can extend a named type but not a
 * `typeof` expression.
 */
type Table = typeof routeTable

/**
 * Extends the kit's module from outside, so the kit learns the app's names without importing the
 * app. It counts as an extension only because this file has imports and exports of its own; in a
 * file without them the same block would declare a module anew. The path has to lead to the module
 * that declares `RouteTypes`. Nothing of this remains when the program runs.
 */
declare module '#app/kit/navigation/routes.ts' {
  // The body is empty because all members come from `Table`: '/scanner', for example, brings
  // `Route<Scanning | undefined, DbCalendarUserIndex>`. It has to be an interface, since
  // declarations of an interface merge across files and a type alias can't.
  interface RouteTypes extends Table {}
}
