/**
 * A bare signal without fields, told apart by its class.
 */
export class HomeLoaddingCompleted {}
