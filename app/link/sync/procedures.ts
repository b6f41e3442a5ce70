// What the sync runs inside the database worker.
import './records.ts'
import './merge-rows.ts'
import './settle-rows.ts'
import '#app/data/tag/sync-error.ts'
