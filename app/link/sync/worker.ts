/*
 * Hands the thread's global scope to serveSync, after two side-effect imports.
 */
import '../files/open-file-sync.ts'
import '#app/data/collections.ts'
import { serveSync } from './serve-sync.ts'

serveSync(self as unknown as Parameters<typeof serveSync>[0])
