import type { Requests } from './requests.ts'

const idsAhead = 256

/** Local ids that the database has set aside for this thread, so that a new row has its own at once. */
export class LocalIds {
  private requests: Requests
  private next = 0
  private end = 0
  private isAsking = false

  constructor(requests: Requests) {
    this.requests = requests
  }

  async reserve() {
    this.isAsking = true
    this.next = await this.requests.send({ reserveIds: idsAhead }, (first: number) => first)
    this.end = this.next + idsAhead
    this.isAsking = false
  }

  /** 0 when hundreds were taken at once: then the row gets its id when it is stored. */
  take() {
    if (this.end - this.next < idsAhead / 2 && !this.isAsking) void this.reserve()
    return this.next < this.end ? this.next++ : 0
  }
}
