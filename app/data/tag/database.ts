// What the database worker imports for users, calendars, tags and record types.
import '#app/data/apps/db-apps.ts'
import '#app/data/calendar/server-calendars.ts'
import '#app/data/words/pinyin-later.ts'
import './add-tag.ts'
import './fixed-tags.ts'
import './page-tags.ts'
import './sync-error.ts'
