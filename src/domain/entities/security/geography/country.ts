export interface Country {
  id: string
  name: string
  /** Two letters: "IR". */
  code: string
}
