export class EventTheme {}
