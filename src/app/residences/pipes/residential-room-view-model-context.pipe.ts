/*
 * Wraps a room for a template in a new ResidentialRoomViewModel, which gets the room through a
 * function and may find null or undefined there.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { ResidentialRoomViewModel } from '../models/residential-room-view-model';

@Pipe({ name: 'residentialRoomViewModelContext' })
export class ResidentialRoomViewModelContextPipe implements PipeTransform {
  transform(room: ResidentialRoom | null | undefined): ResidentialRoomViewModel {
    return new ResidentialRoomViewModel(() => room);
  }
}
