import type { OperationItem } from '../community/operation-item.ts'

/** The user wants to do this growth task now. */
export class EventOperationItem {
  readonly item: OperationItem

  constructor(item: OperationItem) {
    this.item = item
  }
}
