export const databaseFileName = 'tavora.sqlite'
