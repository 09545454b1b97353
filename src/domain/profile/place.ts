export interface Country {
  id: string
  name: string
  /** Two letters: "IR". */
  code: string
}

/** A part of a country. */
export interface Province {
  id: string
  name: string
}

export interface City {
  id: string
  name: string
}
