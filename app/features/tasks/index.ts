export { openEventEditor } from './open-task.ts'
