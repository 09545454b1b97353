/**
 * What of a movement's or a category's name tells it from others: people write it with other letters of the same
 * look, other capitals, other blanks.
 */
export function normalizeMovementName(name: string): string {
  return name.replaceAll('ي', 'ی').replaceAll('ك', 'ک').toLowerCase().trim().split(/\s+/).join(' ')
}

/** Those whose names contain the text; all of them when it is blank. */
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
