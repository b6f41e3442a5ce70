// Whoever reads records must know their payloads by name.
import './dusk-leaf-diary.ts'
import './values/accounting-context-model.ts'
import './values/shared-value-context.ts'
import './voice-record-context.ts'
