// Everything that runs inside the database worker: each file that defines a collection or a procedure.
import '#app/data/file/file-uses.ts'
import '#app/data/record/db-accounts.ts'
import '#app/data/record/db-event.ts'
import '#app/data/tag/database.ts'
import '#app/link/files/settle-upload.ts'
import '#app/link/sync/procedures.ts'
import '#app/link/sync/set-aside.ts'
import '#app/store/db-cache.ts'
