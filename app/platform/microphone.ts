/*
 * Records the microphone through an audio graph: the stream feeds a worklet node, which posts
 * chunks of samples to the hearer. Stopping asks the worklet for its remainder, waits for its
 * closing message and only then frees the tracks and the context.
 */
import type { WorkletMessage } from './pcm-worklet.ts'

export interface Recording {
  /** Ends when the last samples have been delivered and the microphone is free. */
  stop(): Promise<void>
}

/** 16-bit samples, little-endian, 16,000 a second, one channel. */
type HearSamples = (samples: Uint8Array<ArrayBuffer>) => void

const sampleRate = 16_000
const asSpoken = { channelCount: 1, autoGainControl: false, echoCancellation: false, noiseSuppression: false }

export const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: asSpoken })

export async function startRecording(hear: HearSamples): Promise<Recording> {
  const microphone = await openMicrophone()
  // The context runs at the wanted rate, so the worklet gets 16,000 samples a second and needn't
  // convert.
  const context = new AudioContext({ sampleRate })
  const free = async () => {
    for (const track of microphone.getTracks()) track.stop()
    await context.close()
  }
  try {
    const samples = await listen(context, microphone, hear)
    let stopped: Promise<void> | undefined
    // A second call gets the promise of the first, so the context is closed once.
    return { stop: () => (stopped ??= samples.end().finally(free)) }
  } catch (error) {
    await free()
    throw error
  }
}

async function listen(context: AudioContext, microphone: MediaStream, hear: HearSamples) {
  const { default: worklet } = await import('./pcm-worklet.ts?worker&url')
  await context.audioWorklet.addModule(worklet)
  const node = new AudioWorkletNode(context, 'pcm')
  const { promise: ended, resolve } = Promise.withResolvers<void>()
  node.port.onmessage = ({ data }: MessageEvent<WorkletMessage>) => (data === 'end' ? resolve() : hear(data))
  // The connection to the destination keeps the node processing; it writes no output, so nothing
  // is heard.
  context.createMediaStreamSource(microphone).connect(node).connect(context.destination)
  await context.resume()
  // Messages of a port keep their order, so the last chunk has been heard before `ended` resolves.
  return { end: () => (node.port.postMessage('end'), ended) }
}
