import { changedRules } from '#app/data/record/sync-db-interface.ts'
import type { Transaction } from '#app/store/transaction.ts'
import type { DbTags } from './db-tags.ts'

/** Joins tags of one name into the first; the others are deleted on all devices. */
export function mergeTags(tx: Transaction, [kept, ...others]: DbTags[]) {
  for (const other of others) {
    takeOver(kept!, other)
    other.isDelete = true
    putChanged(tx, other)
  }
  return kept!
}

function takeOver(kept: DbTags, other: DbTags) {
  kept.addTagTypes(other.tagType ?? [])
  kept.setEmoji(kept.getEmoji() ?? other.getEmoji())
  kept.setColor(kept.getColor() ?? other.getColor())
  kept.setBackground(kept.getBackground() ?? other.getBackground())
  kept.tagSupport = [...new Set([...kept.tagSupport, ...other.tagSupport])]
}

/** Stores a change that goes to the server. */
export function putChanged(tx: Transaction, tag: DbTags) {
  tag.setUuid()
  tag.markChanged()
  tag.createdAt ??= tag.updatedAt
  return tx.put(tag, changedRules)
}
