import type { scenes } from '#app/platform/photos/sample-scenes.ts'

/** Sentences that go together in any choice, as long as a beginning comes first. {伴侣} is the writer's partner. */
export interface Theme {
  /** One of the themes that the server has for everybody. */
  name: string
  scenes: (keyof typeof scenes)[]
  mood: [name: string, index: number]
  begin: string[]
  more: string[]
  end: string[]
  /** What the assistant says. */
  replies: string[]
}
