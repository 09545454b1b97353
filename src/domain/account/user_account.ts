/** A signed-in account. Compare by reference: each sign-in and each change of the number creates a new object. */
export class UserAccount {
  constructor(
    readonly userId: string,
    /** With its country code, without separators: "+989120000001". */
    readonly mobileNumber: string,
  ) {}
}
