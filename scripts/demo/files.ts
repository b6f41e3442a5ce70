/*
 * Makes the addresses and upload rows of demo photos and voice notes, and sends their bytes later.
 * photo() and voiceNote() answer an address at once and queue the file in waiting; upload() has to
 * run after the last of them, or their addresses lead to files that were not sent. Once the queue
 * is long, share() answers earlier addresses of the same key instead of queueing more.
 */
import { readFileSync } from 'node:fs'
import type { JsonMap } from '#app/base/json.ts'
import type { WallTime } from '#app/base/time.ts'
import { bases } from '#protocol/names.ts'
import type { Chance } from './chance.ts'
import type { Member, Place } from './family.ts'
import { newId } from './ids.ts'
import type { scenes } from '#app/platform/photos/sample-scenes.ts'
import { hum } from './tone.ts'

type Scene = keyof typeof scenes

interface NewFile {
  owner: Member
  place: Place
  time: WallTime
  bytes: Uint8Array<ArrayBuffer>
  kind: 'image' | 'audio'
  source?: 'record' | 'photo' | 'post'
  ending: string
  /** What the address tells of the file. */
  query: string
  milliseconds?: number
}

const sizes = { morning: '1080x810', evening: '810x1080' }
const atOnce = 8
const sharedFrom = 300

/** Photos and voice notes. Beyond some hundred, records share them. */
export class Files {
  private waiting: { owner: Member; record: JsonMap; bytes: Uint8Array<ArrayBuffer> }[] = []
  private readonly known = new Map<string, string[]>()
  private readonly address: string
  private readonly chance: Chance

  constructor(address: string, chance: Chance) {
    this.address = address
    this.chance = chance
  }

  /** Answers the address under which records know the photo. */
  photo(owner: Member, place: Place, time: WallTime, scene: Scene, source?: NewFile['source']) {
    const light = this.chance.pick(['morning', 'evening'] as const)
    const bytes = picture(`${scene}-${light}`)
    const query = `original_size=${sizes[light]}`
    const file: NewFile = { owner, place, time, bytes, kind: 'image', source, ending: 'jpg', query }
    // A named source gets a file of its own. Without one, add() falls back to 'record' and the
    // file may be shared within the same place and scene.
    return source ? this.add(file) : this.share(`${place.uuid} ${scene}`, () => this.add(file))
  }

  voiceNote(owner: Member, place: Place, time: WallTime) {
    const seconds = this.chance.between(3, 8)
    const query = `d=1&duration=${seconds * 1000}&b=1`
    const file = {
      owner,
      place,
      time,
      kind: 'audio',
      ending: 'wav',
      query,
      milliseconds: seconds * 1000,
    } as const
    // hum() runs inside the callback, so no sound is made when a known address is shared.
    return this.share(`${place.uuid} voice`, () => this.add({ ...file, bytes: hum(this.chance, seconds) }))
  }

  async upload() {
    const send = async () => {
      // pop() is synchronous, so the eight loops cannot take the same file, and each ends once the
      // queue is empty.
      for (let file = this.waiting.pop(); file; file = this.waiting.pop())
        await file.owner.client.uploadFile(file.record, file.bytes)
    }
    // Counted first, since the loops empty the queue.
    const count = this.waiting.length
    await Promise.all(Array.from({ length: atOnce }, send))
    return count
  }

  private share(key: string, add: () => string) {
    const addresses = this.known.get(key) ?? []
    // From 300 waiting files on, a known key stops adding. The first file of a key is added even
    // then, so pick() does not get an empty list.
    if (this.waiting.length >= sharedFrom && addresses.length) return this.chance.pick(addresses)
    const address = add()
    this.known.set(key, [...addresses, address])
    return address
  }

  private add({ owner, place, time, bytes, kind, source = 'record', ending, query, milliseconds }: NewFile) {
    const number = newId()
    // The seven characters of YYYY-MM make ten of base64url, which leaves its padding off; two '='
    // bring them to twelve.
    const month = Buffer.from(time.slice(0, 7)).toString('base64url').padEnd(12, '=')
    const path = `${bases.download}/${source}/${month}/${owner.userId}-${number}.${ending}`
    const url = `${this.address}${path}?${query}&file_size=${bytes.length}`
    const record = {
      uuid: newId(),
      user_id: owner.userId,
      calendar_id: place.id,
      unique_number: number,
      created_at: time,
      updated_at: time,
      create_date_time: time,
      is_delete: false,
      file_name: `${number}.${ending}`,
      file_ext: ending,
      file_type: kind,
      file_size: bytes.length,
      source_type: source,
      source_id: 0,
      device_id: owner.client.deviceId,
      milliseconds_audio: milliseconds ?? null,
      is_album: kind === 'image',
      keywords: [],
      location: { lat: 0, lng: 0 },
      attr: '{}',
      url,
      network_uri: url,
    }
    this.waiting.push({ owner, record, bytes })
    return url
  }
}

/**
 * Each picture is read once per name and its bytes are shared by the files that use it, so they
 * must not be changed in place.
 */
const pictures = new Map<string, Uint8Array<ArrayBuffer>>()

function picture(name: string) {
  const known =
    pictures.get(name) ?? new Uint8Array(readFileSync(new URL(`pictures/${name}.jpg`, import.meta.url)))
  pictures.set(name, known)
  return known
}
