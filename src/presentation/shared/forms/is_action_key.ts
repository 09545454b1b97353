/**
 * Whether the keyboard's action key ("next", "done") was pressed. It also counts while a word is being composed, as phones
 * do with each word until the next one. Only an input method that needs Enter to choose a word sends it with code 229.
 */
export const isActionKey = ({ key, keyCode }: Pick<KeyboardEvent, 'key' | 'keyCode'>): boolean =>
  key === 'Enter' && keyCode !== 229
