import { getUserId } from '#app/base/login.ts'
import { defineCollection } from './collection.ts'
import { Mirror } from './mirror.ts'
import { Row, type SaveOptions, type WriteRules } from './row.ts'

/** What a user has entered somewhere and not stored yet. */
export class DbDraft extends Row {
  static readonly typeName = 'DbDraft'
  userId = 0
  name = ''
  /** JSON. An empty draft is taken out of the file by its save. */
  value = ''

  /** The new value can be read at once. */
  keep(value: string) {
    this.value = value
    const saved = this.save()
    drafts.put(this)
    return saved
  }

  override async prepareSave({ drafts }: SaveOptions): Promise<WriteRules> {
    return { isGone: !this.value || drafts?.includes(this) }
  }
}

export const dbDrafts = defineCollection({
  type: DbDraft,
  columns: { userId: 'int', name: 'text', value: 'text' },
  unique: [['userId', 'name']],
})

const drafts = new Mirror<DbDraft>(dbDrafts)
const draftOf = drafts.by(({ userId, name }) => [`${userId} ${name}`])

/** That of the user who is logged in; an empty one if there is none. */
export function draftNamed(name: string) {
  const userId = getUserId()
  return draftOf(`${userId} ${name}`) ?? DbDraft.of({ userId, name })
}

/** All drafts of the user who is logged in whose names begin so. */
export const draftsNamed = (start: string) =>
  drafts.all.filter(({ userId, name }) => userId === getUserId() && name.startsWith(start))
