/**
 * Has no fields, so instances differ in identity alone.
 */
export class EventBoostrupComplated {}
