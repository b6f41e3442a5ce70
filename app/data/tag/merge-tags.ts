/*
 * Folds several tags of one name into one within the caller's transaction. The kept tag gathers
 * the others' types, attributes and number support, and records filed on their pages move to its
 * page. The caller must store the returned tag, since only the others are written here.
 */
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import type { Transaction } from '#app/store/transaction.ts'
import type { DbTags } from './db-tags.ts'
import { refilePage } from './refile-page.ts'

/** Joins tags of one name into the first, or the app's own page; the others are deleted on all devices. */
export function mergeTags(tx: Transaction, same: DbTags[]) {
  const kept = same.find((tag) => tag.isDefaultTheme()) ?? same[0]!
  for (const other of same.filter((tag) => tag !== kept)) {
    takeOver(kept, other)
    takePage(tx, kept, other)
    other.isDelete = true
    putChanged(tx, other)
  }
  return kept
}

function takePage(tx: Transaction, kept: DbTags, other: DbTags) {
  const from = other.getPageUuid()
  const to = kept.getPageUuid()
  // A kept tag without a page adopts the other's id, so records needn't move: refilePage gets no
  // target and returns at once.
  if (from && !to) kept.setAttr(DbAttributes.pageParentId, from)
  refilePage(tx, { calendarUuid: kept.calendarUuid, from, to })
}

function takeOver(kept: DbTags, other: DbTags) {
  kept.addTagTypes(other.tagType ?? [])
  kept.takeMissing(other.attrMap)
  kept.tagSupport = [...new Set([...kept.tagSupport, ...other.tagSupport])]
}
