import { watchScopes } from './scope.ts'

watchScopes()
