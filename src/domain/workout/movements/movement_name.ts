/**
 * Normalizes the name of a movement or a category, so that names can be compared: letters that look the same in Persian
 * and Arabic, capitals and extra spaces make no difference.
 */
export function normalizeMovementName(name: string): string {
  return name.replaceAll('ي', 'ی').replaceAll('ك', 'ک').toLowerCase().trim().split(/\s+/).join(' ')
}

/** Returns the items whose names contain the text; all of them if the text is blank. */
export function searchByName<Named extends { readonly name: string }>(
  all: readonly Named[],
  text: string,
): readonly Named[] {
  const wanted = normalizeMovementName(text)
  return wanted ? all.filter(({ name }) => normalizeMovementName(name).includes(wanted)) : all
}

export function isNameTaken(name: string, others: readonly { readonly name: string }[]): boolean {
  const wanted = normalizeMovementName(name)
  return others.some((other) => normalizeMovementName(other.name) === wanted)
}
