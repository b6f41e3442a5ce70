/*
 * Writes and reads the protobuf messages between client and server, so that callers deal in plain
 * values and bytes and not in schemas. Each writer fills a message and serializes it; each reader
 * parses bytes and throws if they are malformed. Times go in as milliseconds and are split into
 * the seconds and nanoseconds of a protobuf Timestamp.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf'
import { type Timestamp, TimestampSchema } from '@bufbuild/protobuf/wkt'
import {
  BoostrapRequestSchema,
  BoostrapResponseSchema,
  type Command,
  RequestSchema,
  ResponseSchema,
} from './tessaly_pb.ts'

export type { BoostrapRequest, BoostrapResponse, Request, Response } from './tessaly_pb.ts'
export { Command } from './tessaly_pb.ts'

type Texts = Record<string, string>

/** `time` is in milliseconds since the epoch, as the clock gives it. */
export const writeRequest = (deviceId: string, body: Texts, time: number) =>
  toBinary(RequestSchema, create(RequestSchema, { deviceId, body, timestamp: timestamp(time) }))

/** Fields that nobody knows would be kept one by one, and there may be millions. */
const options = { readUnknownFields: false }

/**
 * Parses with `options`, so fields outside the schema are skipped and take no memory.
 */
export const readRequest = (bytes: Uint8Array) => fromBinary(RequestSchema, bytes, options)

/** `body` is JSON text. */
export const writeResponse = (body: string, time: number) =>
  toBinary(ResponseSchema, create(ResponseSchema, { body, timestamp: timestamp(time) }))

/**
 * Runs without `options`, so unknown fields of a response stay attached to the message.
 */
export const readResponse = (bytes: Uint8Array) => fromBinary(ResponseSchema, bytes)

/**
 * `systemModel` is the same for every caller. Protobuf writes nothing for an empty list or map, so
 * a call without commands or parameters leaves those fields out of the bytes.
 */
export const writeBoostrapRequest = (
  deviceId: string,
  version: string,
  command: Command[] = [],
  commandParam: Texts = {},
) =>
  toBinary(
    BoostrapRequestSchema,
    create(BoostrapRequestSchema, { deviceId, systemModel: 'android', version, command, commandParam }),
  )

export const readBoostrapRequest = (bytes: Uint8Array) => fromBinary(BoostrapRequestSchema, bytes, options)

/**
 * Sets the parameters alone; `command` stays empty in what is written here.
 */
export const writeBoostrapResponse = (commandParam: Texts) =>
  toBinary(BoostrapResponseSchema, create(BoostrapResponseSchema, { commandParam }))

export const readBoostrapResponse = (bytes: Uint8Array) => fromBinary(BoostrapResponseSchema, bytes)

function timestamp(time: number): Timestamp {
  // Rounds down and not towards zero, because a Timestamp's nanos must not be negative. One
  // millisecond before the epoch, -1, gives -1 second and 999,000,000 nanos.
  const seconds = Math.floor(time / 1000)
  // `time` may have a fraction: 1500.25 leaves 500.25 milliseconds, which are 500,250,000 nanos.
  // The field takes whole numbers only, hence the rounding.
  const nanos = Math.floor((time - seconds * 1000) * 1e6)
  return create(TimestampSchema, { seconds: BigInt(seconds), nanos })
}
