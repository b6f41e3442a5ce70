/**
 * Holds no record, so what changed can't be read from it.
 */
export class EventMenstruationUpdate {}
