const fileTypes = ['unknown', 'image', 'voice', 'video', 'file'] as const

/** The kind of a stored file. There are folders of these names on the device. */
export type FileType = (typeof fileTypes)[number]

export const isFileType = (text: unknown): text is FileType => fileTypes.some((type) => type === text)

/** Returns the number by which stored records and the services refer to the type. */
export function fileTypeValue(type: FileType): number {
  return fileTypes.indexOf(type)
}

export function fileTypeFromValue(value: number): FileType {
  const type = fileTypes[value]
  if (type === undefined) {
    const values = fileTypes.map((_, index) => index).join(', ')
    throw new RangeError(`FileType.fromValue: unknown value ${value}. Valid values: [${values}]`)
  }
  return type
}
