/**
 * Says nothing of who logged in: it has no fields.
 */
export class EventLogin {}
