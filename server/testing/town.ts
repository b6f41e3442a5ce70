/*
 * Simulates several people on one Core in memory, in a single process and with a clock that stands
 * still between calls of `wait`. `person` registers a device, logs it in by SMS code and connects
 * a socket, then returns functions bound to that login. People of the same Town share its
 * database, its clock and its last log line.
 */
import { paths } from '#protocol/names.ts'
import { Core } from '../core.ts'
import type { Message } from '../socket/connection.ts'
import { realWorld } from '../world.ts'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Json = Record<string, any>

/** People with open phones on a server without a network, whose clock only moves when a test moves it. */
export class Town {
  /**
   * The arrows read `time` and `lastLine` when they are called. Both fields are initialised after
   * this one, so they hold nothing yet while the Core is being constructed.
   */
  readonly core = new Core({
    database: ':memory:',
    world: { ...realWorld, now: () => this.time, log: (line) => void (this.lastLine = line) },
  })
  private time = Date.parse('2024-03-05T08:00+08:00')
  private lastLine = ''

  wait(days: number) {
    this.time += days * 86_400_000
  }

  async person(number: string) {
    const device = this.core.register(number, `key of ${number}`)
    await this.core.call(paths.sendSms, { phone: number }, { device })
    // The code must be taken before anything else is logged, so people are best added one after
    // the other.
    const code = { phone: number, sms_code: this.lastLine.slice(-4) }
    const { session_id: sessionId, app_user_info, default_calendar } = (await this.core.call(paths.smsLogin, code, { device })).payload as Json
    const asker = { device, sessionId, origin: 'http://localhost' }
    const heard: (Message & { data: Json })[] = []
    const socket = this.core.connect(asker, { send: (message) => void heard.push(message as Message & { data: Json }), close() {} })
    let token = 0
    return {
      userId: app_user_info.user_id as number,
      calendar: default_calendar.calendar as Json,
      heard,
      call: async (path: string, params: Record<string, string>) => (await this.core.call(path, params, asker)).payload as Json,
      /** Gives the answer, if there is one. */
      async ask(request: string, data: Json = {}): Promise<Json> {
        // Await one ask before the next: the search below reads `token` again once the request is
        // done.
        await socket.request(++token, { request, calendarId: 0, data })
        return heard.find((message) => message.token === token)?.data ?? {}
      },
      upload: async (table: string, row: Json) => {
        const data = JSON.stringify([{ table, data: [row] }])
        return ((await this.core.call(paths.sync, { data }, asker)).payload as Json).items[0].data[0] as Json
      },
    }
  }
}
