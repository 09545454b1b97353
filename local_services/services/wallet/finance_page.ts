/** A page of 20 entries, in the form that the financial services use. */
export const financePage = <T>(all: T[], page: number) => ({
  items: all.slice((page - 1) * 20, page * 20),
  hasNextPage: all.length > page * 20,
})
