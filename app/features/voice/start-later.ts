/** What was said without network can be kept only with these: they are there before it goes. */
export const start = () => Promise.all([import('#app/data/file/keep-recording.ts'), import('#app/platform/storage/append.ts')])
