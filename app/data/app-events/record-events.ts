import type { DbMenstruation } from '../menstruation/db-menstruation.ts'

abstract class RecordEvent {
  readonly data: DbMenstruation

  constructor(data: DbMenstruation) {
    this.data = data
  }
}

/** A record was written, or goes to the assistant again. */
export class AddBigEventRecordLog extends RecordEvent {}

export class EventEditorMenstruation extends RecordEvent {}

export class EventDeleteMenstruation extends RecordEvent {}

/** A record was pinned or unpinned. */
export class EventPinChangeMenstruation extends RecordEvent {}
