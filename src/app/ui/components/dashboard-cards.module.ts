import { NgModule } from '@angular/core';
import { HomeAwayComponent } from './home-away.component';
import { IotDeviceCardComponent } from './iot-device-card.component';
import { IotRoomCardComponent } from './iot-room-card.component';
import { LoadCenterEnergyStatisticCellComponent } from './load-center-energy-statistic-cell.component';
import { ResidenceOverviewComponent } from './residence-overview.component';
import { SceneCardComponent } from './scene-card.component';

const cards = [
  HomeAwayComponent,
  IotDeviceCardComponent,
  IotRoomCardComponent,
  LoadCenterEnergyStatisticCellComponent,
  ResidenceOverviewComponent,
  SceneCardComponent,
];

/** What the home screen is put together from. */
@NgModule({ imports: cards, exports: cards })
export class DashboardCardsModule {}
