/*
 * Runs the checks and exits with 1 if one failed, otherwise 0.
 */
import { runChecks } from './checks.ts'

const { failed } = await runChecks()
process.exit(failed ? 1 : 0)
