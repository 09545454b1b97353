/** Something that has happened, such as a new message or a changed key. Published on the `DomainEventStream`. */
export abstract class DomainEvent {}
