/**
 * An empty signal; a listener must look up any details elsewhere.
 */
export class EventLogout {}
