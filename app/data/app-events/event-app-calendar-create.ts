/**
 * Carries no data: its class is all that it tells.
 */
export class EventAppCalendarCreate {}
