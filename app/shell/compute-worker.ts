import { serveCompute } from '#app/link/compute/serve.ts'
import '#app/link/files/online-record-upload-file.ts'
import '#app/link/sync/records.ts'
import '#app/link/sync/upgrade-isar-database.ts'
import '#app/services/calendars/default-data.ts'
import '#app/services/tags/keyword-counts.ts'

serveCompute(self as unknown as Parameters<typeof serveCompute>[0])
