/** The file can't go up as it is; trying again changes nothing. */
export class RefusedUpload extends Error {
  override name = 'RefusedUpload'
}
