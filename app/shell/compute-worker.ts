/*
 * Answers compute requests in a worker, once the collections and tasks are loaded.
 */
import { serveCompute } from '#app/link/compute/serve.ts'
import '#app/data/collections.ts'
import './tasks.ts'

serveCompute(self as unknown as Parameters<typeof serveCompute>[0])
