/**
 * Whether the keyboard's action key ("next", "done") was pressed. Phones compose each word until the next one begins,
 * so the key also counts during a composition. Only an input method that needs Enter itself, to choose a word, sends it
 * with code 229.
 */
export const isActionKey = ({ key, keyCode }: Pick<KeyboardEvent, 'key' | 'keyCode'>): boolean =>
  key === 'Enter' && keyCode !== 229
